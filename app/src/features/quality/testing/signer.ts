// For tests in a real window: somebody who signs.
import type { TestApp } from '../../../base/desktop/testing/open-app.ts'

/** Ann Lee, QC Manager, signs with 4711. */
export async function addSigner({ page, act }: TestApp): Promise<void> {
  await act('signer-edit')
  for (const [name, text] of Object.entries({ name: 'Ann Lee', role: 'QC Manager', pin: '4711', repeat: '4711' }))
    await page.type(`#modal [name=${name}]`, text)
  await act('save-record')
  await page.waitForFunction(() => !document.querySelector('#modal[open]'))
}

/** In the dialog that asks for it. */
export async function sign({ page }: TestApp, pin = '4711'): Promise<void> {
  await (await page.waitForSelector('[name=pin]'))!.type(pin)
  await page.click('[data-act=sig-go]')
}
