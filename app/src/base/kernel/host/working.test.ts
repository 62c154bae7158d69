import assert from 'node:assert/strict'
import { test } from 'node:test'
import { tellWorking } from './working.ts'

test('the window hears what still runs when one of two works ends', async () => {
  const told: string[] = []
  const { working } = tellWorking(what => told.push(what))
  const book = Promise.withResolvers<void>()
  const printing = working('Joining the book…', book.promise)
  await working('Writing the workbook…', Promise.resolve())
  assert.equal(told.at(-1), 'Joining the book…')
  book.resolve()
  await printing
  assert.equal(told.at(-1), '')
})
