/*
 * Runs writeJson to its end on small and larger lists and compares the joined pieces with
 * JSON.stringify.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { writeJson } from './written-json.ts'

test('the text is what JSON.stringify gives, whatever is in the data', async () => {
  // Used with 100, as many as writeJson takes at once, and 101, one more.
  const records = (count: number) => Array.from({ length: count }, (_, at) => ({ id: at, name: `½″ "${at}"\n` }))
  for (const data of [
    { version: 1, projects: [{ settings: { lineClasses: [] } }], welds: [], gone: undefined, none: null },
    { gone: undefined, welds: records(1), welders: records(100), wps: records(101), days: [undefined, 'x'] },
  ]) {
    const json: Uint8Array<ArrayBuffer>[] = []
    // The loop needs no body: stepping alone fills the array.
    for (const _step of writeJson(data, json));
    assert.equal(await new Blob(json).text(), JSON.stringify(data))
  }
})
