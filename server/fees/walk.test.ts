import { expect, test } from 'vitest'
import { isMember } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, type Day, dayOf, daysBetween, today } from '../../contract/days.ts'
import { isAdded, sumsOf } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { SchemaPay, StudentFee } from '../../contract/fees/records.ts'
import { minus, total } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { chances } from '../sample/sample.ts'
import { sampleSchool } from '../testing.ts'
import { feeOffice, type Office, quarters, setDay } from './testing.ts'

/** An office does whatever comes to its mind for a year and a half, and what was owed stays owed. */

setDay('2026-12-26')
const school = sampleSchool()
const { store } = school

const chance = chances('fees')
const pick = <T>(from: readonly T[]) => from[Math.floor(chance() * from.length)]!

const series = { Main: ['5A', '5B', '6A'], BusRoute: ['R1', 'R2'], Club: ['Club'] }
const children = ['Asha', 'Bela', 'Chandu', 'Dev', 'Esha', 'Farid']
const stops = ['FAR', 'NEAR', 'ODD']
/** No quarter of the walk costs more, so a higher charge is a second one. */
const dearest: Record<string, number> = { Main: 16_000, BusRoute: 3900 }

/** Whose finished periods it may change: a correction names the quarter, a first place in a series owes all of them. */
interface Deed {
  run(): Promise<unknown>
  corrects?: (child: string, item: SchemaPay) => boolean
  /** It ends places, and so leaves what has begun. */
  ends?: true
  /** The class that it reopens, or gives another template. A place that ends on the same day has no part in that. */
  renews?: string
}

function deeds(office: Office, year: string): Record<string, () => Deed | undefined> {
  const child = pick(children)
  const names = pick(Object.values(series))
    .map(name => `${name} ${year}`)
    .filter(name => store.get(Classes, office.classId(name)))
  if (!names.length || !store.get(Students, office.idOf(child))) return { nothing: () => undefined }
  const present = names.find(name => isMember(office.classOf(name), office.own(child)))
  const other = pick(names)
  const isRoute = other.startsWith('R')
  const seriesName = isRoute ? 'BusRoute' : other.startsWith('Club') ? office.classId(other) : 'Main'
  const inSeries = (who: string, item: SchemaPay) => who === child && item.series === seriesName
  const hadBefore = (who: string) =>
    office.accountOf(who, year)?.feePay?.some(item => item.series === seriesName && dayOf(item.paySt) < today())
  const newcomers = children.filter(who => !hadBefore(who))
  const admits: Deed['corrects'] = (who, item) => newcomers.includes(who) && item.series === seriesName
  const enteredToday = children.filter(who =>
    names.some(name => {
      const line = office.classOf(name).studentList?.find(each => each._id === office.idOf(who))
      return line?.enteredOn && dayOf(line.enteredOn) === today()
    }),
  )
  const undoes: Deed['corrects'] = (who, item) => enteredToday.includes(who) && item.series === seriesName
  const join = () =>
    present
      ? undefined
      : { run: () => office.join(child, other, isRoute ? { stop: pick(stops) } : {}), corrects: admits }
  const reopen = () => ({
    run: () => office.change(other, { status: true }),
    corrects: admits,
    renews: office.classOf(other).status ? undefined : other,
  })
  const [code, uniqueId] = [pick(['JUNIOR', 'SENIOR', 'STAFF']), pick(['Q1', 'Q2', 'Q3', 'Q4'])]
  return {
    join,
    'join, too': join,
    move: () =>
      present && present !== other
        ? { run: () => office.move(child, present, other), corrects: (...of) => admits(...of) || undoes(...of) }
        : undefined,
    remove: () => (present ? { run: () => office.remove(child, present), corrects: undoes, ends: true } : undefined),
    close: () => ({ run: () => office.change(other, { status: false }), corrects: undoes, ends: true }),
    reopen,
    'reopen, too': reopen,
    'delete a class': () =>
      chance() < 0.3
        ? { run: () => office.principal().remove(Classes, office.classId(other)), corrects: undoes, ends: true }
        : undefined,
    'delete a template': () => ({
      run: () => office.principal().remove('FeeTemplate', office.idOf(pick(['JUNIOR', 'BUS']))),
      ends: true,
    }),
    'delete a student': () => ({ run: () => office.principal().remove('Student', office.idOf('Farid')), ends: true }),
    'another year': () =>
      present ? { run: () => office.change(present, { year: '2030' }), corrects: undoes, ends: true } : undefined,
    'another template': () =>
      seriesName === 'Main'
        ? { run: () => office.setTemplates(other, pick(['JUNIOR', 'SENIOR'])), renews: other }
        : undefined,
    'another stop': () =>
      present && isRoute
        ? { run: () => office.edit(child, present, { bstop: office.own(pick(stops)) }), corrects: newThisMonth }
        : undefined,
    'another rate': () => ({ run: () => office.setRate(pick(['FAR', 'NEAR']), pick(['600', '950.5', '1300'])) }),
    'own template': () =>
      present && !isRoute
        ? {
            run: () => office.edit(child, present, { feeId: pick([office.own('STAFF'), 'staff']) }),
            corrects: inSeries,
          }
        : undefined,
    'another amount': () => ({
      run: () => office.setAmount(code, uniqueId, pick([9000, 11_000.25, 16_000])),
      corrects: (_, item) => item.uniqueId === uniqueId && item.series !== 'BusRoute',
    }),
    pay: () => ({ run: () => office.pay(child, () => chance() < 0.5, year) }),
    discount: () => ({ run: () => office.discount(child, 250, year) }),
  }

  /** A month goes by the stop of its last day, so the first one is still open. */
  function newThisMonth(who: string, item: SchemaPay) {
    const line = office.classOf(present!).studentList!.find(each => each._id === office.idOf(who))
    return inSeries(who, item) && dayOf(line!.doj!).slice(0, 7) === today().slice(0, 7)
  }
}

const charged = ({ feePay = [] }: StudentFee) => feePay.filter(item => !isAdded(item))

/** What each quarter costs each child, for tuition, for the bus and for the club. */
const quartersOf = (accounts: StudentFee[], counts: (child: string, item: SchemaPay) => boolean) =>
  Object.fromEntries(
    accounts.flatMap(account => {
      const items = charged(account).filter(item => counts(account.studentName, item))
      const alike = groupBy(items, item => `${account.studentName} ${account.year} ${item.series} ${dayOf(item.paySt)}`)
      return [...alike].map(([name, own]) => [name, total(own, item => item.payIn)] as const).filter(([, sum]) => sum)
    }),
  )

test('whatever an office does, what was owed stays owed', { timeout: 300_000 }, async () => {
  const office = await feeOffice(school)
  for (const child of children) await office.admit(child)
  const accounts = () => store.find(StudentFees, { studentKey: { $in: children.map(office.idOf) } })
  const done = new Set<string>()
  /** When each class was last renewed, by its id. */
  const renewed = new Map<string, Day>()

  async function check(name: string, { run, corrects = () => false, ends, renews }: Deed, day: Day = today()) {
    const [before, story] = [accounts(), `${name} on ${today()}`]
    const isDone = await run().then(
      () => done.add(name),
      error =>
        void expect(error.message, story).toMatch(
          /rest on|has a class|still owes|no fee template|no longer exists|is over/,
        ),
    )
    await office.recalculate()
    const after = accounts()
    const stays = (has: (item: SchemaPay, child: string) => boolean) => {
      const counts = (child: string, item: SchemaPay) => has(item, child) && !(isDone && corrects(child, item))
      expect(quartersOf(after, counts), story).toEqual(quartersOf(before, counts))
    }
    stays(item => dayOf(item.payEn) < day)
    if (renews) renewed.set(office.classId(renews), day)
    const isRenewed = ({ series, paySt }: SchemaPay, child: string) =>
      before
        .flatMap(account => (account.studentName === child ? charged(account) : []))
        .some(item => renewed.get(item.classId) === day && item.series === series && !daysBetween(item.paySt, paySt))
    // A bus is owed by the month, so its quarter may shrink.
    if (ends) stays((item, child) => dayOf(item.paySt) < day && item.series !== 'BusRoute' && !isRenewed(item, child))
    if (name === 'days pass' || !isDone) stays(() => true)

    for (const [quarter, sum] of Object.entries(quartersOf(after, () => true)))
      expect(sum, `${story}: ${quarter}`).toBeLessThanOrEqual(dearest[quarter.split(' ')[2]!] ?? 16_000)
    for (const account of after) {
      const { feePaid = [] } = before.find(each => each._id === account._id) ?? {}
      expect(name === 'pay' ? account.feePaid!.slice(0, feePaid.length) : account.feePaid, story).toEqual(feePaid)
      expect(sumsOf(account).outstanding, story).toBe(minus(account.payNet!, account.paidNet!))
    }
    await office.recalculate()
    expect(accounts(), story).toEqual(after)
  }

  await office.passTo('2026-06-01')
  for (const child of children) await office.join(child, pick(series.Main))
  await office.recalculate()
  let year = '2026'
  for (let count = 0; count < 400; ) {
    if (year === '2026' && today() > '2027-05-10') {
      year = '2027'
      for (const code of ['JUNIOR', 'SENIOR', 'STAFF', 'CLUB', 'BUS']) {
        const next = quarters(code === 'BUS' ? 3900 : 14_000, '2027-06-01')
        await check('next year’s dates', { run: () => office.setItems(code, () => next) })
      }
      await office.openYear(year)
    }
    const [name, make] = pick(Object.entries(deeds(office, chance() < 0.8 ? year : '2026')))
    const deed = make()
    if (!deed) continue
    await check(name, deed)
    if (++count % 4 === 0) await check('days pass', { run: () => office.passTo(addDays(today(), pick([1, 4, 13]))) })
  }
  expect(today() > '2027-09-01').toBe(true)
  expect([...done]).toEqual(expect.arrayContaining(['join', 'move', 'remove', 'close', 'another stop', 'pay']))
})
