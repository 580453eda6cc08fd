/*
 * Builds a small fee world in the sample school and lets tests work on it mostly through the calls
 * of a signed-in principal. feeOffice clears out students, classes and accounts, then adds
 * templates and stops before it opens the first year, whose classes refer to both. A test admits a
 * child, joins it to a class and recalculates, after which the account can be read, discounted or
 * paid. The office's methods share the store, the mocked clock and the current principal, which is
 * replaced as time passes.
 */
import { vi } from 'vitest'
import type { Change } from '../../contract/change.ts'
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, addMonths, type Day, dateOf, momentOn, today } from '../../contract/days.ts'
import { amountOf, isOpen } from '../../contract/fees/account.ts'
import { FeeTemplates, StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeItem, TemplateItem } from '../../contract/fees/records.ts'
import type { Meant } from '../../contract/meant.ts'
import type { Outlook } from '../../contract/outlook.ts'
import { Students } from '../../contract/people/kinds.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { newId } from '../core/records/records.ts'
import type { Store } from '../core/records/store.ts'
import type { sampleSchool } from '../testing.ts'
import { newReference, withPayment } from './ledger.ts'

export const setDay = (day: Day) => vi.setSystemTime(momentOn(day, '10:00'))

/** A school year is named after that in which it begins, in June, unless a test says otherwise. */
const yearOn = (day: Day) => addMonths(day, -5).slice(0, 4)

/**
 * Pay and validity periods are the same, and the last day belongs to them: 3 months from
 * 2026-06-01 end on 2026-08-31. With 0 months the item begins and ends on one day. An item from
 * 2026-05-20 falls to the year 2025, as five months back lies in December.
 */
export function item(uniqueId: string, payIn: number, from: Day, months: number, year = yearOn(from)): TemplateItem {
  const [paySt, payEn] = [dateOf(from), dateOf(months ? addDays(addMonths(from, months), -1) : from)]
  return { title: uniqueId, uniqueId, payIn, year, paySt, payEn, validSt: paySt, validEn: payEn }
}

/**
 * The year is worked out once, from the first day, and given to all four. Quarters from 2026-10-01
 * thus stay in 2026, though the last begins on 2027-07-01 and would by itself count to 2027.
 */
export const quarters = (payIn: number, from = '2026-06-01', year = yearOn(from)) =>
  [0, 1, 2, 3].map(count => item(`Q${count + 1}`, payIn, addMonths(from, 3 * count), 3, year))

/** For a student who is to be deleted: nobody is while fees are owed. */
export const payUp = (store: Store, studentKey: string | undefined) =>
  store.change(() => {
    for (const account of store.find(StudentFees, { studentKey })) {
      // Each open item is paid with its whole outstanding sum; items that are not open stay out of
      // the payment.
      const paylist = account.feePay!.filter(isOpen).map(each => ({ ...each, amtToPay: each.outstandingToPay }))
      const payment = { pref: newReference(), payMode: 'Cash', desc: '', paidDt: new Date() }
      store.put(StudentFees, withPayment(account, paylist, payment))
    }
  })

const prices = { JUNIOR: 12_000, SENIOR: 15_500, STAFF: 3000, BUS: 3600, CLUB: 500, OTHER: 1 }
/**
 * Name, type and template code of each class. The code has to be a key of prices, or the class
 * would name a template that was never added.
 */
const classes = [
  ['5A', 'Main', 'JUNIOR'],
  ['5B', 'Main', 'JUNIOR'],
  ['6A', 'Main', 'SENIOR'],
  ['Club', 'Extra', 'CLUB'],
  ['R1', 'BusRoute', 'BUS'],
  ['R2', 'BusRoute', 'BUS'],
  ['Other', 'Main', 'OTHER'],
] as const
/**
 * The order counts: the first stop is the one whose rate openYear copies to the routes. The rate
 * of ODD is no number.
 */
const rates = { FAR: '1000', NEAR: '700', ODD: 'ask' }

/**
 * Counts the offices made in this module. Their templates and stops stay in the store, and would
 * share ids without it.
 */
let made = 0

/**
 * The sample school without its students and classes, with templates, classes, routes and stops of the test's own, and an
 * office that works on them by the roads that people take. The year 2026 begins on 1 June, and has four quarters.
 */
export async function feeOffice({ store, as }: ReturnType<typeof sampleSchool>) {
  setDay('2026-05-20')
  // The first office gets the mark x1, so 5A becomes 5Ax1 by own, GRN-5Ax1 by idOf, and
  // GRN-2027-5Ax1 by classId for "5A 2027".
  const [schoolID, mark] = ['GRN', `x${++made}`]
  let principal = await as('principal')
  const own = (name: string) => name + mark
  const idOf = (name: string) => `GRN-${own(name)}`
  /** "5A", or "5A 2027". */
  const classId = (name: string) => `GRN-${name.split(' ')[1] ?? 2026}-${own(name.split(' ')[0]!)}`
  const classOf = (name: string) => store.need(Classes, classId(name))
  const accountOf = (child: string, year = '2026') => store.get(StudentFees, `${idOf(child)}-${year}`)
  const atDesk = (child: string, fyear: string) => ({
    fstudent: idOf(child),
    fyear,
    fschool: schoolID,
    filter1: '',
    ftitle: 'At the desk',
    fpayEn: dateOf(today()),
  })

  const office = {
    own,
    idOf,
    classId,
    classOf,
    accountOf,
    // A function, because passTo and shown put another principal in place and a stored value would
    // go stale.
    principal: () => principal,
    /** What an act would do. It is done where that has been seen. */
    async shown(act: () => Promise<unknown>, seen = ''): Promise<Outlook> {
      // The office's methods read the shared variable, so the act runs under the principal put
      // there, whose press has a fresh number. The outlook is taken from an error or a result
      // alike. Nothing else of this office should run meanwhile, as it would use the same press.
      const working = principal
      principal = await as('principal', { press: { number: newId(), seen } })
      const { outlook } = ((await act().catch((error: unknown) => error)) ?? {}) as { outlook: Outlook }
      principal = working
      return outlook
    },
    /** No sign-in lasts for months. */
    async passTo(day: Day) {
      // The clock moves first, so that the new sign-in dates from the new day.
      setDay(day)
      principal = await as('principal')
    },
    addTemplate: (code: string, feeObj: TemplateItem[]) =>
      principal.insert('FeeTemplate', {
        _id: idOf(code),
        schoolID,
        code: own(code),
        desc: code,
        payNet: 1,
        feeObj,
        creationId: 'user-principal',
        creationBy: 'Principal',
        creationDate: new Date(),
      }),
    // The update replaces the whole list, so next has to return the items that stay as well as
    // those that change.
    setItems(code: string, next: (items: TemplateItem[]) => TemplateItem[], meant?: Meant) {
      const feeObj = next(store.need(FeeTemplates, idOf(code)).feeObj)
      return principal.update('FeeTemplate', idOf(code), { set: { feeObj } }, undefined, meant)
    },
    setAmount: (code: string, uniqueId: string, payIn: number, meant?: Meant) =>
      office.setItems(
        code,
        items => items.map(each => (each.uniqueId === uniqueId ? { ...each, payIn } : each)),
        meant,
      ),
    setRate: (stop: string, rates: string, meant?: Meant) =>
      principal.update(BusStops, store.first(BusStops, { code: own(stop) })!._id, { set: { rates } }, undefined, meant),
    change: (name: string, set: Change<Classyear>['set'], meant?: Meant) =>
      principal.update(Classes, classId(name), { set }, undefined, meant),
    setTemplates: (name: string, codes: string[], meant?: Meant) =>
      office.change(name, { feeTemplate: codes.map(own) }, meant),
    // The stops must be on record before this, as the first one's rate is read from there. In the
    // first year FAR thus carries a chrg of 1000 on both routes, while NEAR and ODD have none.
    async openYear(year: string) {
      await store.change(() =>
        changeMembership(store, rolls => {
          // The first stop's rate is copied to the route, the others' is looked up.
          const busStop = Object.keys(rates).map((stop, at) => ({
            id: idOf(stop),
            code: own(stop),
            ...(!at && { chrg: store.need(BusStops, idOf(stop)).rates }),
          }))
          for (const [name, typeOfClass] of classes)
            rolls.create({
              schoolID,
              year,
              class1: own(name),
              typeOfClass,
              ...(typeOfClass === 'BusRoute' && { busStop }),
            })
        }),
      )
      // The classes must be stored by now, since each template is set by an update of its class.
      for (const [name, , code] of classes) await office.setTemplates(`${name} ${year}`, [code])
    },
    admit: (child: string) =>
      principal.call('insStudent', {
        schoolID,
        studentID: own(child),
        admissionNo: own(child),
        studentName: child,
        status: true,
        doj: dateOf(today()),
      }),
    async join(
      child: string,
      name: string,
      {
        stop = '',
        feeId = '',
        doj = today(),
        dol = '',
      }: Partial<Record<'stop' | 'doj' | 'dol', string>> & { feeId?: string | null } = {},
    ) {
      // Some stand in a second main class from former times.
      await store.change(() =>
        changeMembership(
          store,
          rolls => void rolls.join(classId(name), store.need(Students, idOf(child)), { doj: dateOf(doj) }),
        ),
      )
      // An empty stop or feeId stays empty, and a null feeId stays null, instead of turning into a
      // marked code.
      const row = { action: 'U', studentID: own(child), doj, dol, stop: stop && own(stop), feeId: feeId && own(feeId) }
      const cells: Record<string, string | null> = row
      // The cells go by position, so they follow the layout's column order, with an empty text
      // where nothing is said.
      const data = [Object.keys(sheetLayouts.roll.columns).map(column => (column in cells ? cells[column]! : ''))]
      const { refused } = await principal.call('load', { schl: schoolID, dtype: '23', cls: classId(name), data })
      // Refused rows come back in the result. Without this, a test would go on with a child whose
      // dates or stop were not taken.
      if (refused[0]) throw new Error(refused[0].text)
    },
    edit(child: string, name: string, said: RollLine, by = principal, meant?: Meant) {
      const { studentList = [] } = classOf(name)
      const set = { studentList: studentList.map(line => (line._id === idOf(child) ? { ...line, ...said } : line)) }
      return by.update(Classes, classId(name), { set }, undefined, meant)
    },
    remove: (child: string, name: string, meant?: Meant) =>
      principal.call('removeStd', idOf(child), own(child), classId(name), 'remove', schoolID, meant),
    // A joining date goes along only where the meaning is "change", which is the default.
    move(child: string, from: string, to: string, meant: Meant = 'change') {
      const move = { schoolID, idSelected: classId(from), toClass: classId(to), studentName: [own(child)] }
      return principal.call(
        'stdMoveGroup',
        { ...move, ...(meant === 'change' && { joinDate: dateOf(today()) }) },
        meant,
      )
    },
    recalculate: () => principal.call('createFeeList', schoolID, ''),
    /** The year's fees are open once somebody is charged. */
    async open(year = '2026') {
      // The child Other is admitted with 2026 alone, so a later year can be opened only after that
      // one, and after openYear has made its classes.
      if (year === '2026') await office.admit('Other')
      await office.join('Other', `Other ${year}`)
      await office.recalculate()
    },
    discount: (child: string, amount: number, year = '2026') =>
      principal.call('addStdFee', { ...atDesk(child, year), filter2: 'Adhoc', filter3: [], fpayIn: -amount }),
    // Pays the chosen open items in full and in cash. Without an account, or with no such item, no
    // call is made.
    async pay(child: string, isChosen = (_: FeeItem) => true, year = '2026') {
      const open = accountOf(child, year)?.feePay?.filter(each => isOpen(each) && isChosen(each)) ?? []
      const filter3 = open.map(each => ({ ...each, amtToPay: each.outstandingToPay }))
      const payment = { filter2: 'Cash', filter3, fpayIn: amountOf(filter3) } as const
      if (open.length) await principal.call('addStdFeePay', { ...atDesk(child, year), ...payment })
    },
  }

  for (const [code, payIn] of Object.entries(prices)) await office.addTemplate(code, quarters(payIn))
  await store.change(() => {
    for (const cache of ['Student', 'Classyear', 'StudentFee'] as const)
      for (const { _id } of store.find(cache, { schoolID })) store.withoutRules.remove(cache, _id)
    for (const [stop, rate] of Object.entries(rates))
      store.put(BusStops, { _id: idOf(stop), schoolID, code: own(stop), stopName: stop, rates: rate })
  })
  await office.openYear('2026')
  return office
}

export type Office = Awaited<ReturnType<typeof feeOffice>>
