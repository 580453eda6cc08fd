/*
 * Tests how accounts follow a change of prices when there are too many students to do it at once.
 * The first test breaks off the work after it was noted and has start finish it; the second
 * recalculates a school in which one child's change of class left a fee open. Both use the same
 * store, so the second runs on the templates and classes that the first leaves behind.
 */
import { expect, test, vi } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, today } from '../../contract/days.ts'
import { FeeTemplates, Repricings, StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeTemplate } from '../../contract/fees/records.ts'
import { countingBefore, type Outlook, toDecide } from '../../contract/outlook.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { countBy } from '../../contract/sums.ts'
import { newId } from '../core/records/records.ts'
import { sampleSchool } from '../testing.ts'
import { start } from './repricing.ts'

const { store, as } = sampleSchool()

/**
 * Read anew at each call, because the tests change the template in between.
 */
const template = () => store.need(FeeTemplates, 'GRN-JUNIOR')
const raised = ({ feeObj }: FeeTemplate) => ({ feeObj: feeObj.map(item => ({ ...item, payIn: item.payIn + 100 })) })
/** How many students are charged which amount for the last quarter, which has yet to begin. */
const amounts = () =>
  countBy(
    store
      .find(StudentFees, { year: store.need(Schools, 'GRN').currYear })
      .flatMap(({ feePay = [] }) => feePay.filter(item => item.paycd === 'JUNIOR-Q4')),
    item => item.payIn,
  )

test('a price for the whole school is shown for all, and reaches all though the server stops on the way', async () => {
  const principal = await as('principal')
  const { currYear: year } = store.need(Schools, 'GRN')
  // One template for all main classes puts more than 250 students behind a single price. That is
  // above the 200 that would follow at once, so the work has to be noted and done in portions.
  for (const { _id } of store.find(Classes, { schoolID: 'GRN', year, typeOfClass: 'Main' }))
    await principal.update(Classes, _id, { set: { feeTemplate: ['JUNIOR'] } })
  const [[price, count]] = [...amounts()] as [[number, number]]
  expect(count).toBeGreaterThan(250)

  // An empty seen means that nobody has agreed yet: the update is rejected with the outlook, and
  // no Repricing is stored.
  const looking = await as('principal', { press: { number: newId(), seen: '' } })
  const look = looking.update(FeeTemplates, 'GRN-JUNIOR', { set: raised(template()) })
  const { outlook } = (await look.catch((error: unknown) => error)) as { outlook: Outlook }
  expect([outlook.owes.length, store.count(Repricings)]).toEqual([count, 0])

  const change = vi.spyOn(store, 'change')
  const stopping = store.change(() => {
    store.put(FeeTemplates, { ...template(), ...raised(template()) })
  })
  // Set only after the price change has gone through the spy, so the rejection hits the next
  // change, which is the first portion of the accounts. Set earlier, it would stop the price
  // change itself.
  change.mockRejectedValueOnce(new Error('The server stops.'))
  const log = vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  await stopping
  // Everybody still has the old price, and the note of who has yet to follow has outlived the
  // error.
  expect([amounts().get(price), store.find(Repricings)]).toMatchObject([count, [{ day: today() }]])
  expect(log).toHaveBeenCalledOnce()

  start(store)
  await expect.poll(() => store.count(Repricings)).toBe(0)
  // A single amount for the full count shows that nobody was left out and nobody was raised twice.
  expect([...amounts()]).toEqual([[price + 100, count]])
})

test('working out all fees anew asks of each child what its change of class left open', async () => {
  const principal = await as('principal')
  const { currYear: year } = store.need(Schools, 'GRN')
  const [from, to] = store.find(Classes, { schoolID: 'GRN', year, typeOfClass: 'Main' })
  const { feeObj, ...known } = template()
  // One item from the start of the first quarter to the end of the last.
  const whole = { ...feeObj[0]!, uniqueId: 'Y', title: 'Year', payIn: 90_000, payEn: feeObj.at(-1)!.payEn }
  await store.change(() => store.put(FeeTemplates, { ...known, _id: 'GRN-YEAR', code: 'YEAR', feeObj: [whole] }))
  await principal.update(Classes, to!._id, { set: { feeTemplate: ['YEAR'] } })
  const { _id, studentID } = from!.studentList!.find(line => !line.dol)!
  const move = { schoolID: 'GRN', idSelected: from!._id, toClass: to!._id, joinDate: dateOf(today()) }
  await principal.call('stdMoveGroup', { ...move, studentName: [studentID!] }, 'change')
  const account = () => store.need(StudentFees, `${_id}-${year}`)
  // Removes both the year's fee and whatever was entered against it, so that recalculating has to
  // ask about it again.
  const without = { ...account(), feePay: account().feePay!.filter(item => item.uniqueId !== 'Y') }
  await store.change(() => void store.withoutRules.put(StudentFees, without))

  // Gives the outlook while something is still to be confirmed, and undefined once the call goes
  // through.
  const recalculate = async (seen: string) => {
    const looking = await as('principal', { press: { number: newId(), seen } })
    const said = await looking.call('createFeeList', 'GRN', '').catch((error: unknown) => error)
    return (said as { outlook: Outlook } | undefined)?.outlook
  }
  expect(toDecide((await recalculate(''))!)).toEqual([expect.stringMatching(/ and now Year of /)])
  // The inner call chooses to count what was before and gets the mark of that outlook; the outer
  // call hands the mark back and so confirms it.
  await recalculate((await recalculate(countingBefore))!.mark)
  await vi.waitFor(() => expect(store.count(Repricings)).toBe(0))
  expect(account().feePay!.filter(item => item.uniqueId === 'Y')).toMatchObject([
    { payIn: 90_000 },
    { lowers: 'YEAR-Y', by: expect.any(String) },
  ])
})
