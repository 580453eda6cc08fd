/*
 * Puts malformed, oversized and ill-timed input to a running school server, over sockets and plain
 * HTTP, and checks what comes back. One server is started before the first test and shared by all,
 * so what a test writes stays for those after it. The packet tests go below the client's own
 * methods and then use an ordinary ping to show that the server still answers. The later ones use
 * `call`, `subscribe` and `write` and look at the answers and at the documents the client has
 * gathered.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { connectTo } from './client.ts'
import { School } from './server.ts'

/** What no client of ours would send, and what none would show. */

const school = new School()
beforeAll(() => school.start())
afterAll(() => school.close())

type Client = Awaited<ReturnType<typeof connectTo>>

/** Past the checks of the library's own `emit`. */
const sendPacket = ({ socket }: Client, packet: object) => socket.io._packet({ nsp: '/', ...packet } as never)
/**
 * Hears only a disconnect that comes after this is called. Call it with no `await` between the
 * sending and it, or the event may have passed and the promise stays pending until the test times
 * out.
 */
const ended = ({ socket }: Client) => new Promise(resolve => socket.once('disconnect', resolve))

/**
 * Uses a fresh connection, so a pass shows both that the server lives and that it still takes
 * newcomers.
 */
async function expectServing() {
  const visitor = await connectTo(school)
  expect(await visitor.call('connectivity.ping', 1)).toEqual({ result: 1 })
  visitor.close()
}

test.each<[string, object | string | Uint8Array]>([
  ['a name that is no text', { type: 2, data: [{ toString: 1 }] }],
  ['no name', { type: 2, data: [] }],
  ['the name "error"', { type: 2, data: ['error', 'boom'] }],
  ['more parts than a function takes', { type: 2, data: ['call', ...Array(500_000).fill(0)] }],
  ['no list', { type: 2, data: { length: 1 } }],
  ['an unknown type', { type: 9, data: [] }],
  ['a second handshake', { type: 0, data: { token: { toString: 1 } } }],
  ['a text', 'hello'],
  ['bytes that promise four billion entries', Uint8Array.of(0xdd, 0xff, 0xff, 0xff, 0xff)],
  ['a thousand lists that promise thirty million each', Buffer.from('dd01c9c380'.repeat(1000), 'hex')],
  ['millions of records', { type: 2, data: ['call', 'signIn', [Array(2_000_000).fill({})]] }],
  ['lists within lists without end', new Uint8Array(500_000).fill(0x91)],
])('a packet with %s ends its connection and nothing else', async (_, packet) => {
  const client = await connectTo(school)
  // Texts and bytes are no packets, so they skip the encoder and go straight to the transport. A
  // `Buffer` is a `Uint8Array` too and takes the same way.
  if (typeof packet === 'string' || packet instanceof Uint8Array) client.socket.io.engine.write(packet)
  else sendPacket(client, packet)
  await ended(client)
  client.close()
  await expectServing()
})

// Four names with four lists of parts make sixteen events, and one acknowledgement follows. The
// ping takes the same connection after them, so its answer shows that none of them ended it.
test('events that lack their parts are passed over', async () => {
  const client = await connectTo(school)
  for (const name of ['call', 'write', 'subscribe', 'unsubscribe'])
    for (const parts of [[], [{ toString: 1 }], [1, { toString: 1 }, 1], ['signOut', null, 'no function']])
      sendPacket(client, { type: 2, data: [name, ...parts] })
  sendPacket(client, { type: 3, id: 77, data: [] })
  expect(await client.call('connectivity.ping', 1)).toEqual({ result: 1 })
  client.close()
})

test('whoever says "disconnect" is gone, and does not outlive the password', async () => {
  const [thief, principal] = [await connectTo(school, 'nurse'), await connectTo(school, 'principal')]
  const token = await new Promise(resolve => {
    // The token comes with the `user` event and not with the answer to `signIn`, so the listener
    // must stand before the call is made.
    thief.socket.once('user', (_, token) => resolve(token))
    void thief.call('signIn', 'nurse', 'orbilane')
  })
  // Socket.IO sends `auth` with a handshake, so this touches only the connection made further
  // down, not the present one.
  thief.socket.auth = { token }
  sendPacket(thief, { type: 2, data: ['disconnect'] })
  await ended(thief)
  expect(await principal.call('resetUsrInSchool', ['new secret', 'new secret'], 'nurse')).toEqual({})
  // `null` means that the token handed out under the old password no longer signs anyone in.
  expect(await new Promise(resolve => thief.socket.connect().once('user', resolve))).toBe(null)
  thief.close()
  principal.close()
})

// The slash and backslash are escaped because `fetch` would resolve a plain `../` itself and the
// server would never see it. `%E0` alone is no valid UTF-8, yet must get a page.
test.each([
  ['/clsHome/GRN-2026-Jr.%20KG-A', 200],
  ['/%E0', 200],
  ['/assets/gone.js', 404],
  ['/..%2Fpackage.json', 404],
  ['/%2E%2E%5Cpackage.json', 404],
])('the address %s is answered with %i', async (path, status) => {
  expect((await fetch(`${school.address}${path}`)).status).toBe(status)
})

test('an id with a zero byte is refused in clear words', async () => {
  const parent = await connectTo(school, 'parent2')
  const request = {
    schoolID: 'GRN',
    ref: 'R1',
    rst: 'in Progress',
    wrkType: 'Others',
    rdesc: 'A question',
    creationId: 'user-parent2',
  }
  const insert = (_id: string) =>
    parent.write('wrkflw', { insert: { ...request, _id, creationBy: 'Salma', creationDate: new Date() } })
  const { error } = await insert('GRN-S1001-leave-after\0x')
  // Asks for "id" as a word of its own; a message that only said "invalid" would not match.
  expect(error!.text).toMatch(/\bid\b/)
  // The same record with another id goes through, so the id alone was the reason for the refusal.
  expect(await insert('a-request')).toEqual({})
  parent.close()
})

test.each<[string | undefined, 'call' | 'subscribe', [string, ...unknown[]], string, string]>([
  ['parent', 'subscribe', ['eventsAll', []], 'msgSubject', 'readl|user-parent2'],
  ['driver', 'call', ['search', 'StudentIndex', 'Zoya Sheikh', {}], 'studentName', 'allergies|offAddress|mailID|dob'],
  ['driver', 'call', ['search', 'EmpIndex', 'Asha', {}], 'teacherName', 'address|dob'],
  ['driver', 'subscribe', ['teachers'], 'teacherName', 'address|dob'],
  [undefined, 'subscribe', ['sklweb', 'GRN'], 'schoolName', 'sms\\w*|pcloudkey|pcloudsecret|telegram\\w*|tapikey'],
])('%s gets by %s %j no more than is meant for them', async (person, how, asked, shown, hidden) => {
  const client = await connectTo(school, person)
  const answer = await client[how](...asked)
  // Records with a `username`, and those of one teacher, are left out, so fields found there don't
  // count against the answer.
  const ofOthers = [...client.documents.values()].filter(each => !each.username && each.teacherName !== 'Ramesh Yadav')
  const all = JSON.stringify([answer, ofOthers])
  // Comes first because an empty answer would pass the next check. The quotes there make whole
  // names match: `"offAddress"` does not count as `address`.
  expect(all).toContain(`"${shown}"`)
  expect(all).not.toMatch(new RegExp(`"(${hidden})"`))
  client.close()
})

test('a flood of made-up sign-ins holds up nobody else, not even at the same address', async () => {
  const [flooder, family] = [await connectTo(school), await connectTo(school)]
  let answered = 0
  const flood = Array.from({ length: 600 }, (_, count) =>
    flooder.call('signIn', `nobody ${count}`, 'guess').then(() => answered++),
  )
  // Goes on at the first answer, when the flood is surely being worked on and most of it can still
  // be waiting.
  await Promise.race(flood)
  // Signing in takes a hash and the disk. Counted in the flood's answers, its wait is the same on any machine.
  expect(await family.call('signIn', 'parent', 'orbilane')).not.toHaveProperty('error')
  // Served strictly in turn, the family would wait behind all 600 and the count would be near
  // that.
  expect(answered).toBeLessThan(300)
  flooder.close()
  family.close()
})
