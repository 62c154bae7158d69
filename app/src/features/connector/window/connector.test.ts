/*
 * Runs the connector end to end: an app opened on a small weld database, a connector turned on in
 * it, and a real MCP client that calls the tools over HTTP or through a command started as a child
 * process. The tests share one fixture of five welds and three projects. Each turns the connector
 * on before it makes a key, since the client needs both the address and the key. Answers are
 * checked on the client's side, and effects in the saved data, on the page or in the connector's
 * file.
 */
import assert from 'node:assert/strict'
import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { test } from 'node:test'
import { Client } from '@modelcontextprotocol/client'
import { StdioClientTransport } from '@modelcontextprotocol/client/stdio'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import type { Summary } from '../../welding/common/evaluate.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { database, project, weld } from '../../welding/testing/records.ts'
import { endBridges } from '../host/bridges.ts'
import { ask, connect, makeKey, turnOn } from '../testing/connected-app.ts'

const RT = { ndeSelected: true, ndeMethod: 'RT' }

/**
 * The names differ in one digit, so "Unit 2" must match neither, "unit" must match both, and "22"
 * just one.
 */
const UNITS = ['21', '22'].map(number => ({ ...project(), id: `u${number}`, name: `Unit ${number} piping` }))

/**
 * W-1 has no result yet, W-2 is accepted with a full report, W-3 differs by its line class, W-4
 * passed after repair, and W-5 is rejected with a word in its notes to search for.
 */
const WELDS = database({
  welds: [
    weld('W-1', RT),
    weld('W-2', { ...RT, ndeResult: 'Accept', ndeReport: 'RT-7', ndeDate: '2026-05-03' }),
    weld('W-3', { ...RT, lineClass: 'A1' }),
    weld('W-4', { ...RT, ndeResult: 'Repaired - Accept' }),
    weld('W-5', { ...RT, ndeResult: 'Reject', notes: 'Porosity' }),
  ],
})
// Added beside the project that is already there. That one stays open, which is why calls without
// a project are answered for Boiler house.
WELDS.projects.push(...UNITS)

test('an assistant looks up welds, and what it drafts becomes an NCR once a person saves it', async () => {
  await using app = await openApp({ data: WELDS })
  const address = await turnOn(app)
  const [{ headers }] = await makeKey(app)
  const client = await connect(address, { ...headers })
  const { tools } = await client.listTools()
  // Eleven tools that read and three that draft. The key without drafts in the next test is
  // offered the eleven.
  assert.equal(tools.length, 14)

  const numbers = async (given: Record<string, unknown>) =>
    (await ask<{ welds: WeldRecord[] }>(client, 'find_welds', given)).welds.map(({ weldNo }) => weldNo)
  // Assistants send an empty text for what they don't use.
  assert.deepEqual(await numbers({ lineClass: 'b2', status: 'nde_pending', project: '', text: '' }), ['W-1'])
  // W-4 was repaired and then accepted, so it must not count as rejected.
  assert.deepEqual(await numbers({ status: 'rejected' }), ['W-5'])
  assert.deepEqual(await numbers({ text: 'porosity' }), ['W-5'])
  // A negative limit is raised to 1, so one weld comes back, not an empty list or a slice from the
  // end.
  assert.deepEqual(await numbers({ limit: -5 }), ['W-1'])
  const found = await ask<{ nde: object; flags: object[] }>(client, 'get_weld', { weldNo: 'w-2' })
  assert.deepEqual(found.nde, { method: 'RT', result: 'Accept', report: 'RT-7', date: '2026-05-03' })
  assert.equal(await ask(client, 'get_weld', { weldNo: 'W-9' }), 'Weld W-9 is not in Boiler house.')
  const ofProject = (project: string) => ask<object | string>(client, 'list_ncrs', { project })
  // Nobody may take the welds of one unit for those of another.
  assert.equal(await ofProject('Unit 2'), 'No project matches "Unit 2".')
  assert.match(
    String(await ofProject('unit')),
    /^"unit" may be any of these projects: "Unit 21 piping", "Unit 22 piping"/,
  )
  // An empty list, not a refusal, shows that the name led to one project. The name is passed as
  // the message, so a failure tells which one it was.
  for (const name of ['unit 21', '22', 'boiler']) assert.deepEqual(await ofProject(name), { items: [] }, name)
  const overview = await ask<{ welds: Summary; flags: Record<string, number> }>(client, 'project_overview')
  assert.equal(overview.welds.total, 5)
  assert.ok(overview.flags.high, JSON.stringify(overview))

  // The blank project is trimmed away, so the draft goes to the open project.
  const draft = { title: 'Porosity', weldNo: 'W-5', description: 'Beyond B31.3 table 341.3.2', project: ' ' }
  assert.equal((await ask<{ draft: string }>(client, 'draft_ncr', draft)).draft, 'AI-001')
  // Approving only opens the record form. It is closed once without saving, then opened again and
  // saved, to show that saving makes the NCR and approval alone does not.
  await app.page.locator('[data-act=ai-approve]').click()
  await app.page.waitForSelector('#recordForm')
  await app.act('close-modal')
  await app.act('go', { v: 'ai' })
  assert.equal((await app.saved()).ncrs.length, 0, 'a cancelled form makes nothing, and the draft stays')
  await app.page.locator('[data-act=ai-approve]').click()
  await app.page.waitForSelector('#recordForm')
  await app.act('save-record')
  const { ncrs, aiDrafts } = await app.saved()
  assert.equal(ncrs[0]?.raisedBy, 'Claude (AI draft AI-001)')
  assert.deepEqual([aiDrafts[0]?.status, aiDrafts[0]?.result], ['approved', ncrs[0]?.ref])
  await client.close()

  const kept = readFileSync(join(app.folder, 'ai-connector.json'), 'utf8')
  assert.ok(!kept.includes(headers.Authorization.replace('Bearer ', '')), 'only a hash of the key is kept')
  await app.act('go', { v: 'ai' })
  await app.page.locator('[data-act=ai-revoke]').click()
  await app.page.locator('.question [value=yes]').click()
  await app.page.waitForSelector('#main ::-p-text(No connections yet)')
  // The same headers connected at the start of the test, so the refusal comes from revoking the
  // key.
  await assert.rejects(connect(address, { ...headers }), /Unauthorized/)
})

test('the settings that the app prints start a bridge for assistants that can only start a command', async () => {
  await using app = await openApp({ data: WELDS })
  await turnOn(app)
  const [, { command, args, env }] = await makeKey(app, { role: 'viewer', drafts: '' })
  const client = new Client({ name: 'test', version: '1' })
  // Started from the root folder, so the printed command and arguments must not depend on the
  // current directory.
  await client.connect(new StdioClientTransport({ command, args, env, cwd: '/' }))
  assert.equal((await client.listTools()).tools.length, 11, 'a key that may not draft is offered no drafts')
  assert.equal((await ask<{ count: number }>(client, 'find_welds')).count, 5)
  // A client can name a tool that it was not offered, so the call has to be refused as well.
  assert.match(await ask(client, 'draft_rfi', { subject: 'x', question: 'y' }), /may read only/)

  const ping = (id: number) => ({ jsonrpc: '2.0', id, method: 'ping' })
  const note = { jsonrpc: '2.0', method: 'notifications/initialized' }
  const together = async (env: Record<string, string>) => {
    const bridge = spawn(command, args, { env, stdio: ['pipe', 'pipe', 'inherit'] })
    // The first line is a batch with just a notification, which gets no answer under JSON-RPC. The
    // second has a notification between two pings, so the two answers must come back as one array.
    // Ending the input lets the bridge finish, and `text` waits for that.
    bridge.stdin.end(`${JSON.stringify([note])}\n${JSON.stringify([ping(1), note, ping(2)])}\n`)
    return JSON.parse(await text(bridge.stdout))
  }
  const answers = [1, 2].map(id => ({ jsonrpc: '2.0', id, result: {} }))
  assert.deepEqual(await together(env), answers, 'several messages on one line')
  // With a bad key each request must get an error under its own id, 1 and 2, not one error for the
  // batch.
  const refused = (await together({ TOLVEX_MCP_KEY: 'tolvex_revoked' })) as { id: number; error: object }[]
  assert.deepEqual(
    refused.map(({ id, error }) => [id, 'code' in error]),
    [
      [1, true],
      [2, true],
    ],
  )

  // The handler is set before the bridges are ended, or the close could come before anyone waits
  // for it.
  const closed = new Promise<void>(resolve => {
    client.onclose = resolve
  })
  await endBridges(app.folder)
  await closed

  // Whoever is refused must hear it: without the request's own id the assistant would wait for a minute.
  const stranger = new StdioClientTransport({ command, args, env: { TOLVEX_MCP_KEY: 'tolvex_revoked' } })
  await assert.rejects(client.connect(stranger), /Unauthorized/)
})

test('a draft that the team would refuse is refused at once, and undoes nobody’s typing', async () => {
  await twoMembers(WELDS, async (_, bob) => {
    const address = await turnOn(bob)
    const [{ headers }] = await makeKey(bob)
    const client = await connect(address, { ...headers })
    assert.match(
      await ask(client, 'draft_rfi', { subject: 'Gasket', question: 'Which?' }),
      /you can’t change AI drafts/,
    )
    await client.close()
    // The refusal comes before anything is pushed or committed, so no failed save shows up on
    // Bob's page.
    assert.deepEqual(await bob.texts('#failures'), [''])
  })
})
