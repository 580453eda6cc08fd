import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { form } from '../contract/args.ts'
import { dateOf, today } from '../contract/days.ts'
import { type Method, type Methods, methods } from '../contract/index.ts'
import { routeSheets, sheetKeys, sheetOf } from '../contract/sheets/sheets.ts'
import { wrong } from '../server/core/rights/refusals.ts'
import { sampleSchool } from '../server/testing.ts'
import { type Hostile, hostileFor, nonsenseIn, periodsIn } from './sweep/hostile.ts'
import { stranger } from './sweep/intruders.ts'
import { Arsenal } from './sweep/madeUp.ts'
import { Records } from './sweep/records.ts'

/**
 * The sweep with values of the right type: repeated entries, longest texts, far dates, periods that end before they start.
 * The server runs in this process, so that its work is measured as processor time, which a busy machine doesn't stretch.
 */

// Thousands of requests come from one address, and none is to end at a count or wait for its password.
vi.mock('../server/core/signIn/limits.ts', async real => ({
  ...(await real<object>()),
  attempt: () => () => {},
  countSize: () => () => {},
}))
vi.mock('../server/core/signIn/passwords.ts', async real => ({
  ...(await real<object>()),
  hashPassword: async () => 'hash',
  isPassword: async () => true,
}))

/** Milliseconds. Several times what the dearest request needs: this is to find work that grows by the square. */
const mostWork = 2000

const { store, data, as, classNamed, listsOf } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>
type Ask = (person: Person, sent: any) => Promise<unknown>

const people: Person[] = []
let records: Records
let arsenal: Arsenal
const taken = 'Taken, and undone.'
let answer: unknown
const stored = new Set<string>()

beforeAll(async () => {
  for (const name of ['principal', 'parent', 'teacher', 'nurse', 'counsellor', 'student', 'operator'])
    people.push(await as(name))
  records = new Records(data)
  arsenal = new Arsenal(records, stranger(records))
  // Every request meets the same school: what it has changed is undone.
  const [change, write] = [store.change.bind(store), store.write.bind(store)]
  store.write = (cache, id, after) => {
    for (const each of nonsenseIn(after, store.read(cache, id))) stored.add(`stores ${each} in ${cache} for`)
    write(cache, id, after)
  }
  store.change = work =>
    change(() => {
      answer = work()
      throw wrong(taken)
    })
})
afterAll(() => records.close())

async function outcomeOf(asking: () => Promise<unknown>) {
  stored.clear()
  const before = process.cpuUsage()
  const text = await asking().then(String, (error: Error) => error.message)
  const { user, system } = process.cpuUsage(before)
  const { refused } = (answer ?? {}) as { refused?: { text: string }[] }
  return { text: (text === taken && refused?.[0]?.text) || text, work: (user + system) / 1000, nonsense: [...stored] }
}

/** The fullest of these requests that the server takes from somebody, or else the fullest. */
async function honest(requests: unknown[], ask: Ask) {
  const size = new Map(requests.map(each => [each, JSON.stringify(each).length]))
  const fullest = requests.toSorted((one, other) => size.get(other)! - size.get(one)!)
  for (const person of people)
    for (const request of fullest)
      if ((await outcomeOf(() => ask(person, request))).text === taken) return { person, request }
  return { person: people[0]!, request: fullest[0] }
}

async function faultsOf({ sent, isSenseless }: Hostile, ask: (sent: unknown) => Promise<unknown>) {
  const tried = (length?: number) => {
    const request = sent(length)
    return outcomeOf(() => ask(request))
  }
  const first = await tried()
  // What is refused for its length comes again, as long as it may be.
  const [, most] = first.text.match(/at most (\d+) (characters|entries)/) ?? []
  return [first, ...(most ? [await tried(Number(most))] : [])].flatMap(({ text, work, nonsense }) => [
    ...(text === taken ? nonsense : []),
    ...(work > mostWork ? [`works for ${Math.round(work / 1000)} s on`] : []),
    ...(text.startsWith('Something went wrong') ? ['breaks down on'] : []),
    ...(text === taken && isSenseless ? ['takes'] : []),
  ])
}

async function sweep(name: string, requests: unknown[], ask: Ask) {
  const { person, request } = await honest(requests, ask)
  const findings: string[] = []
  for (const each of hostileFor(request)) {
    const faults = await faultsOf(each, sent => ask(person, sent))
    findings.push(...faults.map(fault => `${name} ${fault} ${each.what}`))
    // One is enough to look into, and each more would take as long.
    if (faults.some(fault => fault.startsWith('works'))) break
  }
  return findings
}

/** Requests with lists or addresses, which the server takes only as they are here. */
function handMade(): { [M in Method]?: Parameters<Methods[M]> } {
  const joining = { schoolID: 'GRN', class1: classNamed('5')._id }
  const child = listsOf('parent').stdlistKey![0]!
  const account = store.first('StudentFee', { studentKey: child, 'feePay.outstandingToPay': { $gt: 0 } })!
  const items = account
    .feePay!.filter(item => item.outstandingToPay)
    .map(({ classId, paycd, outstandingToPay }) => ({ classId, paycd, outstandingToPay, amtToPay: 1 }))
  const group = store.first('Classyear', { schoolID: 'GRN', class1: 'Chess' })!
  const outsider = classNamed('6').studentList!.find(({ _id }) => !group.studentList!.some(line => line._id === _id))!
    ._id!
  return {
    addPayManual: ['Paid by cheque', items, account._id, child, ''],
    insertStudentToClass: [{ ...joining, class1: group._id, studentID: [outsider], doj: dateOf(today()) }],
    insertTransToStudentInClass: [{ ...joining, studentID: [classNamed('5').studentList![0]!._id!] }],
    signUp: [{ username: 'swept.up', email: 'swept@orbilane.example', password: 'swept up' }],
  }
}

test('methods', async () => {
  const byHand = handMade()
  const findings: string[] = []
  for (const [name, { args }] of Object.entries(methods)) {
    const requests = name in byHand ? [byHand[name as Method]] : arsenal.callsOf(args)
    findings.push(...(await sweep(name, requests, (person, sent) => person.call(name as never, ...(sent as never)))))
  }
  expect(findings).toEqual([])
})

test('writes', async () => {
  const findings: string[] = []
  for (const [kind, { record }] of new Map(arsenal.targets.toReversed().map(each => [each.kind, each]))) {
    if (!kind.schema) continue
    const name = `${kind.cache} ${Object.values(kind.tag).join()}`
    const asked = (filled: unknown) =>
      Object.entries(filled as object).filter(([field]) => field in kind.schema!.entries)
    const forms = arsenal.valuesOf(form(kind.schema)).map(each => Object.fromEntries(asked(each)))
    findings.push(...(await sweep(`An insert into ${name}`, forms, (person, sent) => person.insert(kind, sent))))

    const filled = arsenal.changesOf(kind.schema).map(change => ('set' in change ? change.set : {}))
    const whole: Record<string, unknown> = Object.assign({}, ...filled)
    const update: Ask = (person, set) => person.update(kind, record._id, { set })
    for (const fields of [...Object.keys(whole).map(field => [field]), ...periodsIn(whole)]) {
      const sets = [whole, { ...whole, ...record }].map(from =>
        Object.fromEntries(fields.map(each => [each, from[each]])),
      )
      findings.push(...(await sweep(`An update of ${name}`, sets, update)))
    }
  }
  expect(findings).toEqual([])
})

test('sheets', async () => {
  const findings: string[] = []
  const cls = classNamed('5')._id
  for (const dtype of sheetKeys) {
    const { title, columns } = sheetOf(dtype)!
    const names = Object.keys(columns)
    const where = {
      schl: 'GRN',
      dtype,
      cls: routeSheets[dtype] ? store.first('Classyear', { typeOfClass: 'BusRoute' })!._id : cls,
    }
    answer = undefined
    await outcomeOf(() => people[0]!.call('returnData', where as never))
    const [cells = []] = (answer as { alist?: unknown[][] } | undefined)?.alist ?? []
    const actions = (columns.action?.[1] as readonly string[] | undefined) ?? ['']
    const held = Object.fromEntries(names.map((name, place) => [name, cells[place] ?? '']))
    const isDayColumn = (name: string) => /YYYY|,day/.test(`${columns[name as never]}`)
    const dated = Object.fromEntries(names.filter(isDayColumn).map(name => [name, held[name] || today()]))
    const rows = actions.flatMap(action =>
      [held, { ...held, ...dated }].map(row => ({ ...row, ...(action && { action }) })),
    )
    const load: Ask = (person, row) => person.call('load', { ...where, data: [names.map(name => row[name])] })
    findings.push(...(await sweep(`The sheet ${title}`, rows, load)))
  }
  expect(findings).toEqual([])
})
