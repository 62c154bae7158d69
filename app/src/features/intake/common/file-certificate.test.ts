import assert from 'node:assert/strict'
import { test } from 'node:test'
import { fileCertificate } from './file-certificate.ts'

test('a renewed certificate replaces its predecessor, another method or number stands beside it', () => {
  const levels = (type: string, ...cards: [number: string, level: string][]) =>
    cards
      .reduce<ReturnType<typeof fileCertificate>>(
        (all, [number, level]) => fileCertificate(all, { type, number, level }),
        [],
      )
      .map(({ number, level }) => `${number} ${level}`.trim())
  assert.deepEqual(levels('CWI', ['', ''], ['123', ''], ['123', ''], ['456', '']), ['123', '456'])
  assert.deepEqual(levels('NDE Level II', ['', 'RT'], ['', 'UT'], ['77', 'UT']), ['RT', '77 UT'])
})

test('the paper of a renewed certificate stays with its earlier term', () => {
  const old = { type: 'CWI', number: '123', issued: '2024-02-01', expires: '2027-02-01', doc: 'a.pdf' }
  const [renewed] = fileCertificate([old], { ...old, issued: '2027-02-01', expires: '2030-02-01', doc: 'b.pdf' })
  assert.deepEqual([renewed?.doc, renewed?.earlier?.map(({ doc }) => doc)], ['b.pdf', ['a.pdf']])
})
