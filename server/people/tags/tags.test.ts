/*
 * Tests tags from giving to reporting, through the calls, sheets and subscriptions that a
 * signed-in user has. All tests share one sample school and what they store stays there, so they
 * pick students who are still untagged or use dates of their own. Swipes are recorded directly
 * with `recordSwipe`, inside `store.change`.
 */
import { describe, expect, test, vi } from 'vitest'
import { addDays, dateOf, momentOn, today } from '../../../contract/days.ts'
import { IdTags, Students, SwipeDays } from '../../../contract/people/kinds.ts'
import { Locations } from '../../../contract/setup/kinds.ts'
import { type Cells, sheetFor } from '../../sheets/testing.ts'
import { sampleSchool } from '../../testing.ts'
import { daily } from '../leaving.ts'
import { recordSwipe } from './swipes.ts'

const { store, as } = sampleSchool()
/**
 * Read afresh at each call, so students who were given a tag by an earlier step or test are no
 * longer among them.
 */
const untagged = () => store.find(Students, { schoolID: 'GRN', status: true }).filter(each => !each.tagId)
const tagsOf = (id: string) =>
  store.find(IdTags, { id }).map(({ macId, active, sDt, eDt }) => [macId, active, sDt, eDt])

describe('ID tags', () => {
  test('have one holder at a time, and are the management’s to give', async () => {
    const [principal, teacher] = [await as('principal'), await as('teacher')]
    const [one, other] = untagged().map(each => each._id) as [string, string]
    // The name sent is wrong on purpose: the check on `idName` below shows that the student's
    // record supplies it.
    const give = (id: string, macId: string, by = principal) =>
      by.call('addTagToStudent', 'GRN', id, 'Somebody Else', macId, '2020-01-01', 'Student')
    await expect(give(one, 'T1', teacher)).rejects.toThrow('not authorised')
    expect(teacher.subscribe('getTag', one, 'Student')).toBe(false)
    await give(one, 'T1')
    // The rule is tried from both sides: a second tag for the same student, then the same tag for
    // a second student.
    await expect(give(one, 'T2')).rejects.toThrow('holds tag T1')
    await expect(give(other, 'T1')).rejects.toThrow('holds tag T1')

    principal.subscribe('getTag', one, 'Student')
    const [tag] = principal.holds(IdTags)
    expect(tag!.idName).toBe(store.need(Students, one).studentName)
    await principal.call('disableTag', 'GRN', tag!._id, '2020-02-01')
    // The very tag refused above can be given once its first holder's is closed.
    await give(other, 'T1')
    expect(tagsOf(one)).toEqual([['T1', 'N', '2020-01-01', '2020-02-01']])
    // The `tagId` on the student's own record has to follow: gone for the first, set for the
    // second.
    expect([one, other].map(id => store.need(Students, id).tagId)).toEqual([undefined, 'T1'])
  })

  test('are given by any row of a sheet, but changed only by one marked U', async () => {
    const principal = await as('principal')
    const { _id, studentID } = untagged().at(-1)!
    // The empty cell is the name; the others are tag, active, from and to in that order. Undefined
    // means that the row was not refused.
    const load = async (action: string, ...cells: string[]) =>
      (await principal.call('load', { schl: 'GRN', dtype: '63', data: [[action, studentID, '', ...cells]] })).refused[0]
        ?.text
    expect(await load('', 'S1', 'Y', '2020-01-01')).toBeUndefined()
    expect(await load('', 'S2', 'Y', '2020-03-01')).toContain('Mark the row with U')
    expect(await load('U', 'S2', 'Y', '1/31/2020')).toContain('not a date')
    const { macId: held } = store.first(IdTags, { active: 'Y', schoolId: 'GRN' })!
    // A tag that somebody else holds is refused in lower case as well, so ids that differ only in
    // case count as the same.
    for (const tagId of [held, held.toLowerCase()]) expect(await load('U', tagId, 'Y')).toContain('Close it first')
    // None of the refused rows has left a trace.
    expect(tagsOf(_id)).toEqual([['S1', 'Y', '2020-01-01', undefined]])
    // Loading the same row twice must change nothing more: the second time tag and start already
    // agree, so `loadTag` returns early.
    for (const _ of ['first', 'again']) expect(await load('U', 'S2', 'Y', '2020-03-01')).toBeUndefined()
    // On the second load the tag is no longer held, and a row that closes it only has to find it
    // among the student's tags.
    for (const _ of ['first', 'again']) expect(await load('U', 'S2', 'N', '', '2020-04-01')).toBeUndefined()
    // The day on which S2 starts is also the day on which S1 ends.
    expect(tagsOf(_id)).toEqual([
      ['S1', 'N', '2020-01-01', '2020-03-01'],
      ['S2', 'N', '2020-03-01', '2020-04-01'],
    ])
  })

  test('that were handed out a row off are put right in their list, with the days on which they were seen', async () => {
    const { held, load } = sheetFor(await as('principal'), '63')
    const rows = (await held())
      .filter(row => row.tagId)
      .slice(0, 4)
      .map(({ action, ...row }): Cells => row)
    const tags = rows.map(row => store.first(IdTags, { macId: row.tagId as string, active: 'Y' })!)
    const daysOf = ({ id }: { id: string }) =>
      store.find(SwipeDays, { id }, { sort: { day: 1 } }).map(each => each.swipes)
    // Taken before the move, to be compared with afterwards.
    const seen = tags.map(daysOf)
    // Without any swipes the comparison below would hold for nothing.
    expect(seen.flat()).not.toEqual([])
    // Each row takes the tag of the one after it, and the last takes the first's.
    const moved = rows.map((row, at) => ({ ...row, tagId: rows[(at + 1) % 4]!.tagId! }))
    // As a change, every row asks for a tag that another still holds, so none is loaded. As a
    // slip, `freeTag` first releases a tag whose holder gets a different one in the same list.
    expect(await load(moved, rows, 'change')).toMatchObject({ loaded: 0 })
    expect(await load(moved, rows, 'slip')).toMatchObject({ loaded: 4 })
    // The days follow the tags: the first holder now has the days of the second tag, and the last
    // has those of the first.
    expect(tags.map(daysOf)).toEqual([...seen.slice(1), seen[0]])
    // Not active and without an end date, a slip unbinds the tag instead of closing it, so its
    // days leave the person too.
    expect(await load([{ ...moved[0]!, active: 'N' }], [moved[0]!], 'slip')).toMatchObject({ loaded: 1 })
    expect(daysOf(tags[0]!)).toEqual([])
  })

  test('that replace others in a list that was brought do so from today, not from the day on which those were given', async () => {
    const { held, correct } = sheetFor(await as('principal'), '63')
    // The old start has to lie before today, or the new tag's start could not be told from it.
    const { holder, tagId, from } = (await held()).find(row => row.tagId && row.from! < today())!
    expect(await correct(row => row.holder === holder, { action: 'U', tagId: 'FOUND-9' }, 'change')).toEqual([])
    expect(store.find(IdTags, { id: `GRN-${holder}` }, { sort: { sDt: 1 } })).toMatchObject([
      { macId: tagId, sDt: from, eDt: today(), active: 'N' },
      { macId: 'FOUND-9', sDt: today(), active: 'Y' },
    ])
  })

  test('are reported by their swipes: whole days, days without a check-out, and who never came', async () => {
    const principal = await as('principal')
    // Years before the sample's week of swipes, so the figures come from this test alone.
    const day = '2019-05-06'
    const [whole, half, away] = untagged().slice(2)
    // The report counts a tag only on days when its holder was at the school, so joining dates are
    // moved back to this day.
    await store.change(() => {
      for (const { _id } of untagged()) store.withoutRules.update(Students, _id, { set: { doj: dateOf(day) } })
    })
    for (const { _id } of [whole!, half!, away!])
      await principal.call('addTagToStudent', 'GRN', _id, '', `R${_id}`, day, 'Student')
    const swipe = (id: string, time: string, receiver = 1) =>
      recordSwipe(store, store.first(IdTags, { id, active: 'Y' })!, `02:00:00:00:00:0${receiver}`, momentOn(day, time))
    await store.change(() => {
      // Recorded before the morning swipe to show that order of arrival does not matter.
      swipe(whole!._id, '15:30')
      swipe(whole!._id, '08:05')
      swipe(half!._id, '08:10')
    })
    // One date alone makes a report of one day, whose `data` goes by quarters: 8:05 and 8:10 give
    // 2 at 8:00. Three hold tags and two came, so one is missing.
    const report = await principal.call('idreport1', { school: 'GRN', dt: [dateOf(day), undefined] })
    expect(report).toMatchObject({
      summ: [{ dt: day, pcnt: 2, tcnt: 3 }],
      data: [{ x: momentOn(day, '08:00'), y: 2 }],
      err: [{ id: half!._id, mcount: 1 }],
      mlist: [{ studentID: away!.studentID }],
      good: [{ studentID: whole!.studentID, checkIn: momentOn(day, '08:05'), checkOut: momentOn(day, '15:30') }],
    })
    // The tag was in the wrong hands.
    const [wrong, right] = [store.first(IdTags, { id: half!._id, active: 'Y' })!, untagged().at(-1)!]
    // A slip parks the day's swipe under the tag's id; giving the tag to another from the same day
    // hands it over. The lone swipe is then the new holder's error, while the totals stay at 2 of
    // 3.
    await principal.call('disableTag', 'GRN', wrong._id, today(), 'slip')
    await principal.call('addTagToStudent', 'GRN', right._id, '', wrong.macId, day, 'Student')
    expect(await principal.call('idreport1', { school: 'GRN', dt: [dateOf(day), undefined] })).toMatchObject({
      summ: [{ dt: day, pcnt: 2, tcnt: 3 }],
      err: [{ id: right._id, mcount: 1 }],
      mlist: [{ studentID: away!.studentID }],
    })
    // Students' swipes on the same day do not count for staff.
    expect((await principal.call('idreport2', { school: 'GRN', dt: [dateOf(day), undefined] })).chk).toBe(false)
    expect((await principal.call('tagTimeLine', 'GRN', 'std', `R${whole!._id}`, day)).res).toMatchObject([
      { inTimestamp: '8:05 am', outTimestamp: '3:30 pm' },
      { inTimestamp: '3:30 pm', outTimestamp: '' },
    ])
    const reversed = principal.call('idreport1', { school: 'GRN', dt: [dateOf(today()), dateOf(addDays(today(), -1))] })
    await expect(reversed).rejects.toThrow('ends before')
  })

  test('show the way of their holder, past the places that the receivers had then', async () => {
    const principal = await as('principal')
    const [first, second] = untagged()
      .slice(5)
      .map(each => each._id) as [string, string]
    const [gate] = store.find(Locations, { schoolID: 'GRN' }).filter(each => each.recvId)
    const give = (id: string) => principal.call('addTagToStudent', 'GRN', id, '', 'PASSED', '2019-01-01', 'Student')
    // Files the swipe under whoever holds the tag at that moment.
    const pass = (day: string) =>
      store.change(() =>
        recordSwipe(
          store,
          store.first(IdTags, { macId: 'PASSED', active: 'Y' })!,
          gate!.recvId!,
          momentOn(day, '09:00'),
        ),
      )
    const wayOn = async (day: string) =>
      (await principal.call('tagTimeLine', 'GRN', 'std', 'PASSED', day)).res.map(each => each.topic)
    await give(first)
    await pass('2019-02-01')
    await principal.call('disableTag', 'GRN', store.first(IdTags, { macId: 'PASSED' })!._id, '2019-02-02')
    await give(second)
    await pass('2019-02-03')
    // Renamed after both swipes; the name expected below is the one that the place had when the
    // tag passed.
    await store.change(() => void store.update(Locations, gate!._id, { set: { desc: 'Elsewhere' } }))
    // The first day is empty because the present holder did not have the tag then, although its
    // former holder did swipe.
    expect([await wayOn('2019-02-01'), await wayOn('2019-02-03')]).toEqual([[], [gate!.desc]])
  })

  test('are not missed after the last day of somebody who has kept one', async () => {
    const principal = await as('principal')
    const [leaver, other] = store.find(IdTags, { schoolId: 'GRN', rtype: 'Student', active: 'Y' })
    const tomorrow = addDays(today(), 1)
    // Somebody has to swipe tomorrow, since a day without swipes is not in the report and
    // `summ[0]` would be missing.
    await store.change(() => recordSwipe(store, other!, '', momentOn(tomorrow, '08:00')))
    const counts = async () => {
      const { summ, mlist } = await principal.call('idreport1', { school: 'GRN', dt: [dateOf(tomorrow), undefined] })
      return [summ[0]!.tcnt, mlist.length]
    }
    const before = await counts()
    await principal.call('exitStd', { idSelected: leaver!.id, lastDate: dateOf(today()) })
    // Tomorrow is past the leaver's last day, so both those expected and those missing fall by
    // one, though the tag is still active.
    expect(await counts()).toEqual(before.map(count => count - 1))
    // Only `Date` is faked, so timers and other asynchronous work run as usual.
    vi.useFakeTimers({ toFake: ['Date'], now: momentOn(tomorrow, '00:01') })
    await store.change(() => daily(store))
    vi.setSystemTime(momentOn(addDays(tomorrow, 9), '09:00'))
    await (await as('principal')).update(Students, leaver!.id, { set: { status: true } })
    // A return leaves the days away as they were.
    expect(await counts()).toEqual(before.map(count => count - 1))
    // Gives the real clock back.
    vi.useRealTimers()
  })
})
