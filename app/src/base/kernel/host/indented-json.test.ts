import assert from 'node:assert/strict'
import test from 'node:test'
import { indented } from './indented-json.ts'

test('JSON gets the indents of JSON.stringify, wherever it is cut', () => {
  const data = {
    a: [],
    b: {},
    c: [{ 'd"{': '\\', e: '1,"[2]:"\\' }, [[[]]], [null, -1.5e3, true]],
    f: 'Łódź ½″\n',
    g: '',
  }
  const json = new TextEncoder().encode(JSON.stringify(data))
  for (let cut = 0; cut <= json.length; cut++) {
    const lines = Buffer.concat([...indented([json.slice(0, cut), json.slice(cut)])])
    assert.equal(lines.toString(), JSON.stringify(data, null, 1))
  }
  const deep = `${'['.repeat(500)}${']'.repeat(500)}`
  const lines = Buffer.concat([...indented([Buffer.from(deep)])])
  assert.equal(lines.toString(), JSON.stringify(JSON.parse(deep), null, 1))
  for (const half of ['{"a":[1', '{"a":"b'])
    assert.throws(() => [...indented([Buffer.from(half)])], /did not arrive whole/)
})
