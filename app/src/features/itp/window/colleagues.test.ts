/*
 * Runs two members' windows on shared data and checks that simultaneous edits to different rows
 * reach both. It then lets both open the issue form on the same plan, where the slower one must be
 * refused. The plan built by the first member is the one that the second opens, so the steps
 * depend on their order.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { TestApp } from '../../../base/desktop/testing/open-app.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database } from '../../welding/testing/records.ts'

const criteria = (row: string) => `#itp-${row} [data-k=criteria]`

/**
 * The callback runs inside the page and cannot see variables of the test, so the selector and the
 * text are handed over as arguments.
 */
const shows = ({ page }: TestApp, row: string, text: string) =>
  page.waitForFunction(
    (place, text) => document.querySelector<HTMLTextAreaElement>(place)?.value.includes(text),
    {},
    criteria(row),
    text,
  )

test('two members edit one plan at once, and a form knows when the other was faster', async () => {
  await twoMembers(database({}), async (ann, bob) => {
    await ann.act('go', { v: 'sharing' })
    await ann.page.waitForFunction(() => document.querySelectorAll('[data-input=member-role]').length === 2)
    await (await ann.page.$$('[data-input=member-role]')).at(-1)!.select('manager')
    await ann.act('go', { v: 'itp' })
    await ann.act('itp-build')
    await bob.act('go', { v: 'itp' })
    await bob.page.waitForSelector('[data-act=itp-open]')
    await bob.page.click('[data-act=itp-open]')

    // At 40 ms a key, each six-character text takes about a quarter of a second, so the two edits
    // overlap.
    await Promise.all([
      ann.page.type(criteria('rt'), 'Ann’s ', { delay: 40 }),
      bob.page.type(criteria('vt'), 'Bob’s ', { delay: 40 }),
    ])
    for (const app of [ann, bob]) {
      await shows(app, 'rt', 'Ann’s')
      await shows(app, 'vt', 'Bob’s')
    }

    // Ann's form opens first and stays open while Bob issues. Waiting for his change to reach her
    // window makes sure that her save meets the new status.
    await ann.act('itp-issue')
    await ann.page.type('[name=to]', 'client@example.com')
    await bob.act('itp-issue')
    await bob.page.type('[name=to]', 'client@example.com')
    await bob.page.click('[data-act=save-fields]')
    await ann.page.waitForFunction(() => document.querySelector('#main')?.textContent.includes('Issued for approval'))
    await ann.page.click('[data-act=save-fields]')
    assert.deepEqual(await ann.texts('.field-error'), ['Meanwhile this ITP became Rev 0, issued for approval'])
  })
})
