/*
 * Plays several hundred randomly drawn office actions on the fee accounts of six children while
 * the days go by, and checks after every one that charges already begun are still there. `deeds`
 * looks at the present state and offers what could be done, the test picks one, and `check` runs
 * it between two readings of the accounts. The store, the day and the source of chance are shared
 * by the whole file, so what an action meets depends on those before it.
 */
import { expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { isMember } from '../../contract/classes/stays.ts'
import { addDays, dayOf, today } from '../../contract/days.ts'
import { isAdded, sumsOf } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { minus, total } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { chances } from '../sample/sample.ts'
import { sampleSchool } from '../testing.ts'
import { feeOffice, type Office, quarters, setDay } from './testing.ts'

/** An office does whatever comes to its mind for a year and a half, and what had begun stays as it was booked. */

setDay('2026-12-26')
const school = sampleSchool()
const { store } = school

const chance = chances('fees')
/**
 * The `!` hides the undefined that an empty list would give, so callers have to pass a filled one.
 * With three entries, a chance of 0.7 gives 2.1 and so index 2, the last.
 */
const pick = <T>(from: readonly T[]) => from[Math.floor(chance() * from.length)]!

/**
 * The keys are compared with a class's `typeOfClass` and look up its limit in `dearest`. The first
 * letter of a name counts too: R means a route, a digit a class whose templates can be changed.
 */
const series = { Main: ['5A', '5B', '6A'], BusRoute: ['R1', 'R2'], Extra: ['Club'] }
const children = ['Asha', 'Bela', 'Chandu', 'Dev', 'Esha', 'Farid']
const stops = ['FAR', 'NEAR', 'ODD']
/** No quarter of the walk costs more, so a higher charge is a second one. */
const dearest: Record<string, number> = { Main: 16_000, BusRoute: 3900, Extra: 16_000 }

type Deed = () => Promise<unknown>

/**
 * What can't be done now stays in the result as undefined and can still be drawn. The doubled
 * names raise the odds: joining takes 2 of the 18 entries. The conditions hold for this moment, so
 * a deed has to run before anything else changes.
 */
function deeds(office: Office, year: string): Record<string, Deed | undefined> {
  const child = pick(children)
  // One series is drawn, so `present` and `other` are of the same kind. Main in 2026 gives “5A
  // 2026” and its like, less those that an earlier deed has deleted.
  const names = pick(Object.values(series))
    .map(name => `${name} ${year}`)
    .filter(name => store.get(Classes, office.classId(name)))
  // This has to come before `pick(names)`, which needs a filled list. The single undefined deed
  // makes the walk draw again.
  if (!names.length || !store.get(Students, office.idOf(child))) return { nothing: undefined }
  const present = names.find(name => isMember(office.classOf(name), office.own(child)))
  const other = pick(names)
  const isRoute = other.startsWith('R')
  const line = office.classOf(other).studentList?.find(each => each._id === office.idOf(child))
  // Put on again on the day of leaving, with that as the first day, nobody was there before.
  const isBack = !!line?.dol && dayOf(line.dol) === today()
  const isOpen = !!office.classOf(other).status
  // A child in one class of the series isn't put into a second one, which would charge a quarter
  // twice. The stop is drawn when the deed runs, and a bus route alone needs it.
  const join =
    present || isBack || !isOpen ? undefined : () => office.join(child, other, isRoute ? { stop: pick(stops) } : {})
  const reopen = () => office.change(other, { status: true })
  return {
    join,
    'join, too': join,
    move: present && present !== other ? () => office.move(child, present, other) : undefined,
    remove: present ? () => office.remove(child, present) : undefined,
    close: () => office.change(other, { status: false }),
    reopen,
    'reopen, too': reopen,
    'delete a class': chance() < 0.3 ? () => office.principal().remove(Classes, office.classId(other)) : undefined,
    'delete a template': () => office.principal().remove('FeeTemplate', office.idOf('STAFF')),
    'delete a student': () => office.principal().remove('Student', office.idOf('Farid')),
    'another year': present ? () => office.change(present, { year: '2030' }) : undefined,
    'another template': /^\d/.test(other) ? () => office.setTemplates(other, [pick(['JUNIOR', 'SENIOR'])]) : undefined,
    'another stop':
      present && isRoute ? () => office.edit(child, present, { bstop: office.own(pick(stops)) }) : undefined,
    'another rate': () => office.setRate(pick(['FAR', 'NEAR']), pick(['600', '950.5', '1300'])),
    'own template':
      present && !isRoute
        ? () => office.edit(child, present, { feeId: pick([office.own('STAFF'), 'staff', undefined]) })
        : undefined,
    'another amount': () =>
      office.setAmount(
        pick(['JUNIOR', 'SENIOR', 'STAFF']),
        pick(['Q1', 'Q2', 'Q3', 'Q4']),
        pick([9000, 11_000.25, 16_000]),
      ),
    pay: () => office.pay(child, () => chance() < 0.5, year),
    discount: () => office.discount(child, 250, year),
  }
}

/**
 * Charges of nothing are left out as well, so an item at zero isn't compared.
 */
const charged = ({ feePay = [] }: StudentFee) => feePay.filter(item => !isAdded(item) && item.payIn)

/** What had begun of a year before today, by item, on a bus by month. Whoever leaves today isn't there today. */
const begun = (account: StudentFee) =>
  charged(account).flatMap(({ classId, paycd, paySt, payIn, months }) =>
    (months ?? [{ first: paySt, payIn }])
      .filter(({ first }) => dayOf(first) < today())
      .map(({ first, payIn }) => `${classId} ${paycd} ${dayOf(first)} ${payIn}`),
  )

test('whatever an office does, what has begun stays as it was booked', async () => {
  const office = await feeOffice(school)
  for (const child of children) await office.admit(child)
  /** Those of the year to which a class may be given aren't open. */
  const accounts = () =>
    store.find(StudentFees, { studentKey: { $in: children.map(office.idOf) }, year: { $in: ['2026', '2027'] } })
  // Names of the deeds that went through at least once. The end of the test reads them to show
  // that the walk wasn't a row of refusals.
  const done = new Set<string>()
  /** Whoever was entered today is still being entered. */
  const isBeingEntered = (studentKey: string) =>
    store
      .find(Classes, { 'studentList._id': studentKey })
      .flatMap(aClass => aClass.studentList!.filter(line => line._id === studentKey))
      .some(line => line.enteredOn && dayOf(line.enteredOn) === today())

  async function check(name: string, deed: Deed) {
    const [before, story] = [accounts(), `${name} on ${today()}`]
    // Settled before the deed runs. Afterwards, a child whom this very deed has entered would
    // count as fresh too, and its account would escape the comparison.
    const fresh = new Set(children.map(office.idOf).filter(isBeingEntered))
    // The async wrapper turns a deed that throws at once into a rejection, so both kinds of
    // failure reach the second handler. A refusal in known words gives undefined, which counts as
    // not done; any other message fails the test.
    const isDone = await (async () => deed())().then(
      () => !!done.add(name),
      error =>
        void expect(error.message, story).toMatch(
          /rest on|has a class|still owes|no fee template|no longer exists|is over/,
        ),
    )
    const after = accounts()
    for (const account of before) {
      const now = after.find(each => each._id === account._id)
      // An account that is gone counts as one with nothing begun, so it may vanish only if it had
      // nothing to lose. More may have begun than before, but not less.
      if (!fresh.has(account.studentKey))
        expect(now ? begun(now) : [], story).toEqual(expect.arrayContaining(begun(account)))
      // Passing days and refused deeds have to leave the whole account alone, including what
      // hasn't begun, even for a child entered today.
      if (name === 'days pass' || !isDone) expect(now, story).toEqual(account)
    }
    for (const account of after) {
      const { feePaid = [] } = before.find(each => each._id === account._id) ?? {}
      // A payment may add to the end of the list but not touch the earlier ones. After any other
      // deed, a discount included, the list has to be the same; a new account has to start with
      // none.
      expect(name === 'pay' ? account.feePaid!.slice(0, feePaid.length) : account.feePaid, story).toEqual(feePaid)
      expect(sumsOf(account).outstanding, story).toBe(minus(account.payNet!, account.paidNet!))
      // Grouped by series and first day, not by class, so that a move shows up: 9000 for 5A and
      // 9000 for 6A from the same day make 18,000, above the 16,000 for Main.
      const bySeries = groupBy(
        charged(account),
        ({ classId, paySt }) => `${store.get(Classes, classId)?.typeOfClass} ${dayOf(paySt)}`,
      )
      for (const [quarter, items] of bySeries)
        expect(
          total(items, item => item.payIn),
          `${story}: ${quarter}`,
        ).toBeLessThanOrEqual(dearest[quarter.split(' ')[0]!]!)
    }
    // Working everything out afresh has to change nothing, so each deed must have left the
    // accounts complete by itself.
    await office.recalculate()
    expect(accounts(), story).toEqual(after)
  }

  await office.passTo('2026-06-01')
  await office.open()
  // These first joins don't go through `check`, so a refusal here fails the test instead of being
  // accepted.
  for (const child of children) await office.join(child, pick(series.Main))
  let year = '2026'
  // Counts deeds that were tried, refused ones too, but not draws that offered nothing.
  for (let count = 0; count < 400; ) {
    if (year === '2026' && today() > '2027-05-10') {
      year = '2027'
      // The new dates are set through `check` while the accounts of 2026 stand, which tests that
      // dates written over a template leave the booked year as it was. The year is opened after
      // that.
      for (const code of ['JUNIOR', 'SENIOR', 'STAFF', 'CLUB', 'BUS', 'OTHER'])
        await check('next year’s dates', () =>
          office.setItems(code, () => quarters(code === 'BUS' ? 3900 : code === 'CLUB' ? 500 : 14_000, '2027-06-01')),
        )
      await office.openYear(year)
      await office.open(year)
    }
    // After the change of year, about one draw in five still goes to the classes of 2026, so both
    // years are worked on side by side.
    const [name, deed] = pick(Object.entries(deeds(office, chance() < 0.8 ? year : '2026')))
    if (!deed) continue
    await check(name, deed)
    // 400 deeds make 100 such steps of 6 days on average, about 600 days from June 2026. The end
    // of the test needs more than 457 of them.
    if (++count % 4 === 0) await check('days pass', () => office.passTo(addDays(today(), pick([1, 4, 13]))))
  }
  expect(today() > '2027-09-01').toBe(true)
  expect([...done]).toEqual(expect.arrayContaining(['join', 'move', 'remove', 'close', 'another stop', 'pay']))
})
