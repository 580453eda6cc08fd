/*
 * Checks, on a sample school, which removals are refused and what goes along with those that
 * succeed. The tests make or look up records, act as the principal through office calls, and then
 * expect a refusal by its wording or read the store again. store, as and classNamed come from one
 * sampleSchool() call that all the tests share, so records are looked up by what they must hold
 * and not by fixed ids. A changed wording of a refusal has to be changed here too.
 */
import { expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { Registrations, StudentLeaves } from '../../contract/attendance/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, today } from '../../contract/days.ts'
import { EmployeeAwards } from '../../contract/diary/kinds.ts'
import { InventoryCodes, Packs, Stocks } from '../../contract/fees/kinds.ts'
import { Books, Lendings } from '../../contract/library/kinds.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { CardPictures, EventCards } from '../../contract/planning/kinds.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Schools, Subjects } from '../../contract/setup/kinds.ts'
import { payUp } from '../fees/testing.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, classNamed } = sampleSchool()

/**
 * Spread into both requests for leave. It begins today, whatever day the tests run on.
 */
const leave = { leaveNote: 'A wedding', leaveStartDate: dateOf(today()) }

/**
 * Gives back the full id, not the short one it was given: admit('12') sends studentID '12' and
 * returns 'GRN-12'. Later calls need the full form to find the student.
 */
async function admit(studentID: string) {
  const student = { schoolID: 'GRN', studentID, admissionNo: `New${studentID}`, status: true, doj: dateOf(today()) }
  await (await as('principal')).call('insStudent', student)
  return `GRN-${studentID}`
}

test('a class is deleted only when nothing is reached by way of it, and nobody approves for it afterwards', async () => {
  const office = await as('principal')
  // Nothing sends this id. It is what insClass is expected to build from school, year and class1,
  // as there is no section.
  const id = 'GRN-2040-Used'
  await office.call('insClass', { schoolID: 'GRN', year: '2040', class1: 'Used', typeOfClass: 'Other' })
  await office.call('stdAddGroup', { idSelected: 'GRN-S1001', groupsName: id })
  await office.call('leaveStudentApply', { studentID: 'GRN-S1001', selectClass: [id], ...leave })
  // A function, so that the last line reads the record as it is after the removal.
  const role = () => store.first(RoleRecords, { userId: 'user-teacher' })!
  // Without this entry the last expectation would hold even if the removal forgot nobody.
  await store.change(() => store.update(RoleRecords, role()._id, { push: { primaryApproverOf: id } }))
  // The request made above names the class in its field cls, which is one of the places a class is
  // looked for before it goes.
  await expect(office.remove('Classyear', id)).rejects.toThrow('still has requests for leave. Set it inactive')

  // With the request gone nothing holds the class any more. The student was not taken out of it
  // again, so a class with members can be deleted.
  await office.call('stdLeaveDel', store.first(StudentLeaves, { cls: id })!._id, true, '')
  await office.remove('Classyear', id)
  expect(role().primaryApproverOf).not.toContain(id)
})

test('a class in which something was recorded stays in its year, for those who were there', async () => {
  const office = await as('principal')
  // The year is read from the school, since the sample does not have a fixed one.
  const { currYear } = store.need(Schools, 'GRN')
  const club = { schoolID: 'GRN', year: currYear, class1: 'Draughts', typeOfClass: 'Other' }
  await office.call('insClass', club)
  const id = `GRN-${currYear}-Draughts`
  // The id holds the year the class was made in and stays as it is when the year changes, so the
  // same id serves for each turn.
  const turn = (year: string) => office.update(Classes, id, { set: { year } })
  // While nothing is recorded the year may move, here one on and back. This shows that the refusal
  // at the end is due to the attendance alone.
  await turn(`${Number(currYear) + 1}`)
  await turn(currYear)
  await office.call('stdAddGroup', { idSelected: 'GRN-S1001', groupsName: id })
  const marks = [{ _id: 'GRN-S1001', checked: true, checkedN: false, checkedN1: '', checkedN2: false }]
  // One mark for today is enough to tie the class to its year.
  await office.call('absRecord', 'GRN', id, today(), marks, 'None', 'None')
  await expect(turn(`${Number(currYear) + 1}`)).rejects.toThrow('Draughts has attendance or diaries of')
})

test('a deleted student leaves nothing waiting, and "12" is free though a roll number says so', async () => {
  const office = await as('principal')
  const id = await admit('12')
  // The diary goes by the short '12' and the request for leave below by 'GRN-12'. The removal has
  // to cope with a student who has both.
  const day = { schoolId: 'GRN', sdate: today(), studentID: '12' }
  await office.call('dairyUpdate', { ...day, dtype: 'dairyStudentO', dayAtSchool: 'Happy' })
  const selectClass = [classNamed('5')._id]
  await office.call('stdAddGroup', { idSelected: id, groupsName: selectClass[0] })
  await office.call('leaveStudentApply', { studentID: id, selectClass, ...leave })
  await office.remove('Student', id)
  expect(store.find(StudentLeaves, { studentID: id })).toEqual([])
  // Makes sure of the premise: some class still lists a roll number '12', so the admission that
  // follows proves that it does not block the id.
  expect(store.first(Classes, { 'studentList.rollNo': '12' })).toBeDefined()
  await admit('12')
})

test('a book that is held for somebody deleted stands on the shelf again', async () => {
  // Needs a book in the sample that is reserved for a student, as there is no fallback if none is
  // found.
  const hold = store.first(Lendings, { recType: 'Reserved', personType: 'Student' })!
  await payUp(store, hold.loanerInternalId)
  await (await as('principal')).remove('Student', hold.loanerInternalId)
  expect(store.need(Books, hold.bookInternalId).bookAvailable).toBe('Available')
})

test('a deleted employee leaves nothing to decide', async () => {
  const office = await as('principal')
  // Gathers anew on each call, before and after the removals: requests for leave still undecided,
  // and registrations not yet approved.
  const waiting = () => [
    ...store.find('TeacherOther', { type: 'leave', status: 'applied' }),
    ...store.find(Registrations, { approved: false }),
  ]
  const { teacherId } = store.first(EmployeeAwards, {})!
  // The set keeps an employee with several waiting records, or with an award as well, from being
  // deleted twice.
  const employees = new Set([teacherId, ...waiting().map(each => each.teacherId)])
  // At least one employee besides the one with the award must have something waiting. Otherwise
  // the empty list at the end would prove nothing.
  expect(employees.size).toBeGreaterThan(1)
  for (const id of employees) await office.remove('Teacher', id)
  expect(waiting()).toEqual([])
  expect(store.count(EmployeeAwards, { teacherId })).toBe(0)
})

// Sheet 21 is tried on class 3 with a subject removed, sheet 24 on class 4 with a term removed.
test.each(['21', '24'])(
  'sheet %s takes back its rows when the subject, its teacher and the term are gone',
  async dtype => {
    const office = await as('principal')
    const { _id: cls, subList, termList } = classNamed(dtype === '21' ? '3' : '4')
    // The teacher is that of the second subject, while the subject removed below is the first, so
    // the sheet meets two separate gaps.
    const teacher = store.get(Employees, `GRN-${subList![1]!.teacherId}`)
    // No employee may be found, as a subject can have an empty teacherId, or the run before may
    // have deleted the same teacher.
    if (teacher) await office.remove('Teacher', teacher._id)
    if (dtype === '21') await office.remove(Subjects, subList![0]!._id!)
    else await office.remove(Terms, termList![0]!._id!)
    const { alist } = await office.call('returnData', { schl: 'GRN', dtype, cls })
    // Only the first cell of a row is replaced: [a, b, c] goes back as ['U', b, c]. The rest
    // returns just as it was handed out, so a refusal would mean that the sheet rejects its own
    // content.
    const data = alist.map(([, ...cells]) => ['U', ...cells])
    expect((await office.call('load', { schl: 'GRN', dtype, cls, data })).refused).toEqual([])
  },
)

test('an inventory code stays while a pack holds it or pieces are in stock', async () => {
  const office = await as('principal')
  const remove = (code: string) =>
    office.remove(InventoryCodes, store.first(InventoryCodes, { schoolID: 'GRN', code })!._id)
  const packs = store.find(Packs, { schoolID: 'GRN' })
  const packed = packs.flatMap(each => each.packContent.map(({ code }) => code))
  // The first packed code comes from the first pack, provided that pack is not empty, so the
  // refusal must name that pack.
  await expect(remove(packed[0]!)).rejects.toThrow(packs[0]!.packCode)
  // A code in no pack is chosen, so that only the pieces in stock can stand in the way of its
  // removal.
  const { code, inStock } = store.first(Stocks, { schoolID: 'GRN', code: { $nin: packed }, inStock: { $gt: 0 } })!
  await expect(remove(code)).rejects.toThrow(`${inStock} of ${code} are still in stock`)
})

test('a card takes its pictures along', async () => {
  // Read before the removal, since afterwards there should be no picture left to take it from.
  const { parentId } = store.first(CardPictures, {})!
  await (await as('principal')).remove(EventCards, parentId!)
  expect(store.count(CardPictures, { parentId })).toBe(0)
})
