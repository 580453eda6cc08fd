import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import type { Declared } from '../contract/args.ts'
import { type Cache, collections, type Doc } from '../contract/collections.ts'
import { type Method, methods, type Publication, publications } from '../contract/index.ts'
import type { LoadOutcome } from '../contract/sheets/load.ts'
import { type Caller, contextOf } from '../server/core/rights/access.ts'
import { seen } from '../server/core/rights/reads.ts'
import { checkedArguments } from '../server/core/wire/arguments.ts'
import { serviceOf } from '../server/core/wire/service.ts'
import { features } from '../server/features.ts'
import { connectTo } from './client.ts'
import { MemoryRecords } from './memoryRecords.ts'
import { School } from './server.ts'
import { type Intruder, neighbour, stranger } from './sweep/intruders.ts'
import { Arsenal, type Specimen, specimensOf, wrongFor } from './sweep/madeUp.ts'
import { keyOf, Records } from './sweep/records.ts'
import { colleague, colleagues, former } from './sweep/staff.ts'
import { type Allowance, Watch } from './sweep/watch.ts'

/**
 * Every method, publication and kind of record, asked about somebody else's records and with arguments of wrong types.
 * Whatever is declared is swept: only what is rightly open needs a line here.
 */

/** What anybody may learn by a call. */
const open: { [Name in Method | Publication]?: Cache[] } = {
  // An application's id is its family's key. The sweep knows every id; nobody else does.
  admissionStuentRecordOne: ['Admissions'],
  chkAdm: ['SchoolOpt'],
  chkAdmOpt: ['SchoolOpt'],
  course: ['Classyear'],
  getsklcontact: ['School'],
  schlList: ['School'],
  schoolAdmitOpts: ['SchoolOpt'],
  sklweb: ['School', 'SchoolOpt', 'SklWeb', 'SchoolNews'],
  sklwebfull: ['SklWeb', 'SchoolNews'],
  sklwebmini: ['School', 'SchoolOpt', 'SklWeb'],
}

/** What the families of one class may learn besides: the cards of classmates and teachers. Their fields have tests of their own. */
const openInClass: typeof open = { studentsbasic: ['Student'], teachersCls: ['Teacher'] }

/** What anybody may add to or change in a school, by a method or by writing to a cache. */
const allowed: { [Name in Method | Cache]?: Allowance } = {
  accessOne: { adds: ['WrkFlw'] },
  Admissions: { changes: ['Admissions'] },
  forgotPassword: { changes: ['Users'] },
  sendVerificationEmail: { changes: ['Users'] },
  // Pushes go to the last who was signed in on a phone.
  pushId: { changes: ['Users'] },
  // The office hears of a request.
  WrkFlw: { adds: ['WrkFlw', 'Notifications'] },
}

/** After these, the intruder would be somebody else. */
const leftOut: string[] = ['signOut', 'signUp', 'resetPassword'] satisfies Method[]

// Nothing may change by itself while the sweep looks who changes what.
const school = new School({ ORBILANE_APP: 'dist-test', ORBILANE_PHONE_SECONDS: '0' })
let records: Records
beforeAll(async () => {
  await school.start()
  records = new Records(school.data)
})
afterAll(async () => {
  await records.close()
  await school.close()
})

type Client = Awaited<ReturnType<typeof connectTo>>
type Outcome = Awaited<ReturnType<Client['call']>>

const declared = (table: Record<string, Declared>) => Object.entries(table)
const cacheOf = new Map(Object.entries(collections).map(([cache, name]) => [name as string, cache as Cache]))
const breakdown = ({ error }: Outcome) => {
  if (error?.text.startsWith('Something went wrong')) return ['breaks down']
  // A refusal for that would pass for one of the rules.
  return error?.text.includes('keep in a day') ? ['has used up what one person may have kept'] : []
}
const about = (name: string, sent: unknown, findings: string[]) =>
  findings.map(finding => `${name} ${finding}, asked ${JSON.stringify(sent).slice(0, 300)}`)

/** A few for each name say it all. */
const report = (findings: string[]) => [...new Set(findings)].slice(0, 3)

let subscriptions = 0

/** Subscribes, and lets go as soon as all has come. */
const glance = ({ socket }: Client, name: string, args: unknown[]) =>
  new Promise<Outcome>(resolve => {
    const number = ++subscriptions
    const end = (answered: number, text?: string) => {
      if (answered !== number) return
      socket.off('ready', end).off('refused', end).emit('unsubscribe', number)
      resolve(text ? { error: { text } } : {})
    }
    socket.on('ready', end).on('refused', end).emit('subscribe', number, name, args)
  })

/** Many at once, but fewer than a connection may have subscribed. */
async function inTurns<T>(all: T[], ask: (each: T) => Promise<string[]>) {
  const findings: string[] = []
  for (let start = 0; start < all.length; start += 100)
    findings.push(...(await Promise.all(all.slice(start, start + 100).map(ask))).flat())
  return findings
}

/** Removing, changing, replacing and copying another's record, and giving an own one away. */
function writesAt(arsenal: Arsenal, { kind, record }: Specimen) {
  const { _id, ...copy } = record
  const { own, victim } = arsenal.intruder
  const mine = arsenal.ownRecords.find(each => each.kind === kind)?.record
  const inSchool = ([code]: string[]) => (kind.school && kind.school !== '_id' ? { [kind.school]: code } : {})
  const changes = [{ set: inSchool(own.school) }, ...(kind.schema ? arsenal.changesOf(kind.schema) : [])]
  return [
    ...[copy, record, { ...record, _id: `${_id}-2` }, { ...record, ...inSchool(own.school) }].map(insert => ({
      insert,
    })),
    ...(mine ? [{ insert: { ...mine, _id } }, { update: mine._id, change: { set: inSchool(victim.school) } }] : []),
    ...changes.map(change => ({ update: _id, change })),
    { remove: _id },
  ]
}

describe.each<[string, () => Intruder | Promise<Intruder>]>([
  ['a visitor', () => stranger(records)],
  ['another school’s administrator', () => stranger(records, 'own')],
  ['an unrelated family', () => neighbour(records, 'parent2')],
  ...colleagues.map(([title, ...who]): [string, () => Promise<Intruder>] => [
    title,
    () => colleague(school, records, ...who),
  ]),
  // The last one, since she is dismissed for it.
  ['a dismissed teacher who is still a parent', () => former(school, records)],
])('%s', (_, intruderOf) => {
  let client: Client
  let arsenal: Arsenal
  let watch: Watch
  beforeAll(async () => {
    const intruder = await intruderOf()
    client = await connectTo(school, intruder.person)
    if (intruder.poses)
      await client.write('users', {
        update: intruder.own.userId[0],
        change: { set: { 'profile.userName': intruder.poses } },
      })
    records.changes()
    arsenal = new Arsenal(records, intruder)
    watch = new Watch(records, intruder)
    const standing = await client.call('userschool')
    return async () => {
      expect(await client.call('userschool'), 'The intruder has to stay who he is').toEqual(standing)
      client.close()
    }
  })

  // A publication's own check would cover for a rule that gives too much, until a search or an answer goes by that rule.
  test('is granted by the rules only what is meant to be open', () => {
    const all = new MemoryRecords()
    for (const { cache, record } of records.all.values()) all.write(cache, record._id, record)
    const { own, mayRead } = watch.intruder
    const context = contextOf(all, serviceOf(features).rules, { userId: own.userId[0] } as Caller)
    const granted = [...records.all.values()].filter(each => seen(context, each.cache, each.record) && !mayRead(each))
    expect(specimensOf(granted).map(({ cache, record }) => keyOf(cache, record._id))).toEqual([])
  })

  test('is delivered nothing of the victim', async () => {
    const findings: string[] = []
    for (const [name, { args }] of declared(publications)) {
      const { own, victim } = watch.intruder
      const shown = { ...open, ...(own.school[0] === victim.school[0] && openInClass) }[name as Publication] ?? []
      const heard: [cache: Cache, record: Doc][] = []
      const hear = (deliveries: [string, Doc[]][]) => {
        for (const [collection, put] of deliveries) for (const each of put) heard.push([cacheOf.get(collection)!, each])
      }
      client.socket.on('docs', hear)
      const broken = await inTurns(arsenal.callsOf(args), async sent =>
        about(name, sent, breakdown(await glance(client, name, sent))),
      )
      client.socket.off('docs', hear)
      const delivered = heard.flatMap(([cache, { _id }]) => watch.delivered(cache, _id, shown))
      const learnt = [...delivered, ...watch.told(heard, [], shown), ...watch.harm()]
      findings.push(...report([...broken, ...learnt.map(finding => `${name} ${finding}`)]))
    }
    expect(findings).toEqual([])
  })

  test('learns and changes nothing of the victim by a method', async () => {
    const findings: string[] = []
    for (const [name, { args }] of declared(methods).filter(([name]) => !leftOut.includes(name))) {
      const shown = open[name as Method]
      const learnt = await inTurns(arsenal.callsOf(args), async sent => {
        const outcome = await client.call(name, ...sent)
        const figures = shown || watch.intruder.asks?.includes(name) ? [] : watch.figures(outcome.result, sent)
        return about(name, sent, [...breakdown(outcome), ...watch.told(outcome, sent, shown ?? []), ...figures])
      })
      const done = watch.harm(allowed[name as Method]).map(finding => `${name} ${finding}`)
      findings.push(...report([...done, ...learnt]))
    }
    expect(findings).toEqual([])
  })

  test('writes nothing of others', async () => {
    const findings: string[] = []
    for (const target of arsenal.targets) {
      const { kind } = target
      const name = `a write to ${kind.cache}`
      const learnt = await inTurns(writesAt(arsenal, target), async write => {
        const outcome = await client.write(collections[kind.cache], write)
        return about(name, write, [...breakdown(outcome), ...watch.told(outcome, write, [])])
      })
      const done = watch.harm(allowed[kind.cache], true).map(finding => `${name} ${finding}`)
      findings.push(...report([...done, ...learnt]))
    }
    expect(findings).toEqual([])
  })
})

describe('arguments', () => {
  const isAccepted = (declaration: Declared, args: unknown[]) => {
    try {
      return !!checkedArguments(declaration, args)
    } catch {
      return false
    }
  }

  test('that the sweep makes up reach every handler', () => {
    const arsenal = new Arsenal(records, stranger(records, 'own'))
    const unreached = [...declared(methods), ...declared(publications)].filter(
      ([, each]) => !arsenal.callsOf(each.args).some(args => isAccepted(each, args)),
    )
    expect(Object.keys(Object.fromEntries(unreached)), 'A field takes none of the fillers in madeUp.ts').toEqual([])
  })

  test('of wrong types are refused in clear words, even to the operator, and change nothing', async () => {
    const client = await connectTo(school, 'operator')
    const arsenal = new Arsenal(records, stranger(records))
    records.changes()
    const findings: string[] = []
    const sweep = async (table: Record<string, Declared>, ask: (name: string, args: unknown[]) => Promise<Outcome>) => {
      for (const [name, { args }] of declared(table)) {
        const right = args.map(shape => arsenal.valuesOf(shape)[0])
        const calls = args.flatMap((shape, place) => wrongFor(shape, right[place]).map(one => right.with(place, one)))
        const taken = await inTurns(calls, async sent => {
          const outcome = await ask(name, sent)
          // Of a sheet, each row is refused by itself.
          const isRefused = !!outcome.error || !!(outcome.result as Partial<LoadOutcome> | null)?.refused?.length
          return about(name, sent, isRefused ? breakdown(outcome) : ['is served'])
        })
        findings.push(...report(taken))
      }
    }
    await sweep(methods, (name, args) => client.call(name, ...args))
    await sweep(publications, (name, args) => glance(client, name, args))
    for (const { cache, record } of arsenal.targets) {
      const changes = [null, 7, { set: [] }, { unset: 'x' }, { set: { 'a.__proto__': 1 } }, { rename: {} }]
      const ids = [null, 7, [record._id], { toString: 1 }]
      const writes = [
        null,
        'x',
        {},
        { insert: 7 },
        { insert: { ...record, _id: `${record._id}\0` } },
        ...ids.flatMap(id => [{ remove: id }, { update: id, change: {} }]),
        ...changes.map(change => ({ update: record._id, change })),
      ]
      const taken = await inTurns(writes, async write => {
        const outcome = await client.write(collections[cache], write)
        return about(`a write to ${cache}`, write, outcome.error ? breakdown(outcome) : ['is taken'])
      })
      findings.push(...report(taken))
    }
    client.close()
    expect(findings).toEqual([])
    expect(records.changes()).toEqual([])
  })
})
