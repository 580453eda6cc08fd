/*
 * Checks what each kind of user is shown of a student and what they may change, by acting as them
 * in one sample school. The store is shared by the whole file and the tests build on it in order:
 * beforeEach puts back two switches, the staff list option and some health data of Rohan and Diya,
 * while other changes stay for the tests that follow. Several tables read from the record that
 * student1 sends, which comes fuller or shorter depending on who asks.
 */
import { beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { dateOf, today } from '../../contract/days.ts'
import { CheckUps } from '../../contract/health/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import type { School } from '../../contract/setup/school.ts'
import { CheckIns } from '../../contract/wellbeing/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, classNamed, listsOf } = sampleSchool()

// The teacher leads 5 A and teaches in 4 A. The driver carries Diya.
const [ishaan, diya, rohan, bhuvan] = ['GRN-S1001', 'GRN-S1002', 'GRN-S1003', 'GRN-S1007']
/**
 * Matches both spellings, authorised and authorized.
 */
const refused = /not authori/i
const switches = (set: Partial<School>) => store.change(() => store.update(Schools, 'GRN', { set }))
const staffList = (optSclStaffStd: boolean) =>
  store.change(() =>
    store.update(SchoolOptions, store.first(SchoolOptions, { schoolId: 'GRN' })!._id, { set: { optSclStaffStd } }),
  )

beforeEach(async () => {
  await switches({ optSklStdTeacher: true, optSklTeachNoInfo: true })
  await staffList(true)
  await store.change(() => {
    store.update(Students, rohan, { set: { splAbled: true, allergies: 'Peanuts' } })
    // What the school knows of Diya is only in a check-up.
    store.update(Students, diya, { set: { splAbled: false }, unset: ['allergies'] })
    const examined = {
      schoolID: 'GRN',
      classId: classNamed('8')._id,
      studentID: diya,
      observationDate: dateOf(today()),
    }
    store.put(CheckUps, { _id: 'examined', ...examined, aler: 'Peanuts' })
  })
})

/**
 * Relies on student1 sending a record even to those who may see little of it. If none is held, the
 * result is undefined and the callers fail on reading it.
 */
async function known(username: string, id: string) {
  const person = await as(username)
  person.subscribe('student1', id)
  return person.holds('Student')[0]!
}

// Ishaan is in the class that the teacher leads, so he is open to her with the switch off.
// Bhuvan’s class she merely teaches in, so the switch decides. Rohan is in neither. Driver, tailor
// and nurse stay out even with the switch on.
test.each([
  ['teacher', ishaan, false, true],
  ['teacher', bhuvan, false, false],
  ['teacher', bhuvan, true, true],
  ['teacher', rohan, true, false],
  ['driver', diya, true, false],
  ['tailor', ishaan, true, false],
  ['nurse', ishaan, true, false],
])('%s opens %s, where every teacher of a class may (%s): %s', async (username, id, optSklStdTeacher, opens) => {
  await switches({ optSklStdTeacher })
  const person = await as(username)
  expect(person.subscribe('studentone', id)).toBe(opens)
  expect(person.subscribe('leaveAppsStudent', 'GRN', id)).toBe(opens)
  // A record comes either way, so it is the date of birth that tells the full one from the short
  // one.
  expect('dob' in (await known(username, id))).toBe(opens)
})

test.each<[string, string | undefined, string[]]>([
  ['teacher', ishaan, ['accessEnded', 'proposals']],
  ['nurse', ishaan, ['accessEnded']],
  ['driver', diya, ['accessEnded']],
  ['parent', undefined, ['proposals']],
  ['student', undefined, []],
])(
  'what stands between the parents of a child is told to the %s as far as it is to be known',
  async (who, of, told) => {
    const id = of ?? listsOf(who).stdlistKey![0]!
    const set = { accessEnded: ['father'], proposals: [{ by: 'Deepa Krishnan' }] }
    await store.change(() => store.withoutRules.update(Students, id, { set }))
    const seen = await known(who, id)
    // Taken out again before the expectation, so that a failing row doesn’t leave the fields to
    // the next. beforeEach doesn’t clear them.
    await store.change(() => store.withoutRules.update(Students, id, { unset: ['accessEnded', 'proposals'] }))
    expect(Object.keys(set).filter(field => field in seen)).toEqual(told)
  },
)

test('a teacher has the homes of her own classes on the map, and no say over another’s student', async () => {
  const teacher = await as('teacher')
  const { m1locname } = await teacher.call('mapcoordB', 'GRN')
  const own = store.find(Students, { 'currClasses.classId': { $in: listsOf('teacher').classtlistKey } })
  // An empty list would pass the next line, which asks just that no name comes from outside her
  // classes. So one name is required first.
  expect(m1locname).toContain('Ishaan Krishnan')
  expect(own.map(each => each.studentName)).toEqual(expect.arrayContaining(m1locname))
  // With 'change' instead of 'remove' this is the call that notes a student as having left the
  // school, so it needs no class.
  await expect(teacher.call('changeStd', rohan, 'S1003', undefined, 'GRN', 'change', new Date())).rejects.toThrow(
    refused,
  )
})

test('a leave names who asked for it', async () => {
  const leave = {
    studentID: ishaan,
    selectClass: [classNamed('5')._id],
    leaveNote: 'Sent home',
    leaveStartDate: dateOf(today()),
  }
  // The leave itself doesn’t say who asks, so both creation fields have to come from the server.
  await (await as('teacher')).call('leaveStudentApply', leave)
  expect(store.first('WrkFlw', { leaveNote: 'Sent home' })).toMatchObject({
    creationId: 'user-teacher',
    creationBy: 'Asha Sundaram',
  })
})

// The nurse and the receptionist learn the same under either setting, while the tailor depends on
// both: with the list open and numbers off, just the sign is left. The driver learns even the
// address of Diya, whom he carries, and nothing of Rohan.
test.each([
  // Who, of whom; the list is open to the staff, teachers get numbers; what they learn.
  ['nurse', rohan, true, true, 'sign numbers allergies'],
  ['nurse', rohan, false, false, 'sign numbers allergies'],
  ['tailor', rohan, true, true, 'sign numbers'],
  ['tailor', rohan, true, false, 'sign'],
  ['tailor', diya, true, false, 'sign'],
  ['tailor', rohan, false, true, ''],
  ['receptionist', rohan, false, true, 'sign numbers'],
  ['receptionist', rohan, false, false, 'sign numbers'],
  ['driver', diya, false, false, 'sign numbers allergies address'],
  ['driver', rohan, false, true, ''],
])('the %s looks up %s (list %s, numbers %s) and learns: %s', async (username, id, isOpen, hasNumbers, expected) => {
  await staffList(isOpen)
  await switches({ optSklTeachNoInfo: hasNumbers })
  // Even where nothing is to be learnt, the record has to come with one contact, if without its
  // number.
  const { needs, contact, address } = await known(username, id)
  const learnt = Object.entries({
    sign: needs?.any,
    numbers: contact![0]!.mobileNo,
    allergies: needs?.details,
    address,
  })
  // The names are joined in the order of the object above, so the expected strings have to keep to
  // it.
  expect(learnt.flatMap(([name, value]) => (value ? name : [])).join(' ')).toBe(expected)
})

test('who may not see the medical records is told so, and not that there are none', async () => {
  // beforeEach doesn’t turn this switch on again, so the tests below run with it off.
  await switches({ optSklStudentMedical: false })
  for (const [username, id] of [
    ['driver', diya],
    ['tailor', diya],
    ['student', listsOf('student').stdlistKey![0]!],
  ] as const) {
    const person = await as(username)
    await expect(person.call('rep1', id)).rejects.toThrow(refused)
    expect(person.subscribe('infirmStd', 'GRN', id)).toBe(false)
  }
})

describe('a student whom a teacher has put into her class', () => {
  beforeAll(async () => {
    const office = await as('principal')
    // The class id is read from the record just before the removal, as afterwards this main class
    // is no longer there to be found.
    for (const idSelected of [rohan, diya])
      await office.call('stdRemoveGroup', {
        idSelected,
        groupsName: mainAmong(store.need(Students, idSelected).currClasses)!.classId,
      })
  })

  const add = async (username: string, id = rohan) =>
    (await as(username)).call('insertStudentToClass', {
      schoolID: 'GRN',
      class1: classNamed('5')._id,
      studentID: [id],
      doj: dateOf(today()),
    })

  /** What of the student is open to somebody. */
  async function opened(username = 'teacher') {
    const person = await as(username)
    const classId = classNamed('5')._id
    // A rejected call counts as closed, and so does one that resolves to something falsy. That is
    // why the update of the contacts below is made to end in true.
    const isDone = (work: Promise<unknown>) => work.then(Boolean, () => false)
    const { contact } = store.need(Students, rohan)
    // These are ten ways, and the last expectation counts them: whoever adds one has to raise the
    // number there. The words and the phone number searched for are planted by the test, so
    // finding them shows that Rohan’s own data came through.
    const ways = {
      page: person.subscribe('studentone', rohan),
      allergies: !!(await known(username, rohan)).needs?.details,
      history: await isDone(person.call('rep1', rohan)),
      reviews: person.subscribe('studentotherApprB', rohan),
      pickUp: person.subscribe('studentotherP', rohan),
      checkIns: JSON.stringify(await person.call('gdfClassData2', { schoolId: 'GRN', dt: null, classId })).includes(
        'Nobody talks to me',
      ),
      numbers: (await person.call('clsStudentlist', { school: 'GRN', cls: classId })).includes('9000012345'),
      contacts: await isDone(person.update('Student', rohan, { set: { contact } }).then(() => true)),
      ids: rohan in (await person.call('getclsuserlist', classId, 'GRN')),
      newId: await isDone(person.call('addUsrCls', `${username}.own`, '', 'a secret', rohan, '', 'Parent', 'GRN')),
    }
    return Object.entries(ways).flatMap(([way, isOpen]) => (isOpen ? way : []))
  }

  test('stays closed to all its teachers, until the office adds him too', async () => {
    // An open list would show the staff some of this anyway. With it closed, what shows up has to
    // come from the class.
    await staffList(false)
    await store.change(() => {
      const story = {
        happyDueTo: 'Friend' as const,
        happyReason: 'Nobody talks to me',
        regDate: today(),
        feedbackForId: rohan,
      }
      store.put(CheckIns, { ...store.first(CheckIns, { recType: 'Student' })!, ...story, _id: 'story' })
      store.update(Students, rohan, { set: { contact: [{ mobileNo: '9000012345' }] } })
    })
    // A second teacher for the class, to show that he stays closed even when two of them have each
    // added him.
    const colleague = { idSelected: listsOf('staffparent').empIdf!, groupsName: [classNamed('5')._id] }
    await (await as('principal')).call('empAddGroup', colleague)
    await add('teacher')
    expect(await opened()).toEqual([])
    await add('staffparent')
    expect(await opened('staffparent')).toEqual([])
    const teacher = await as('teacher')
    await teacher.call('removeStd', rohan, 'S1003', classNamed('5')._id, 'remove', 'GRN')
    await add('teacher')
    // Without enteredBy the list no longer says who put him in. Writing it back like this must not
    // pass for the office’s doing.
    const studentList = classNamed('5').studentList!.map(({ enteredBy, ...line }) => line)
    await teacher.update('Classyear', classNamed('5')._id, { set: { studentList } })
    expect(await opened()).toEqual([])

    await add('principal')
    expect(await opened()).toHaveLength(10)
  })

  test('can be sent to the nurse, who alone reads his special needs', async () => {
    await add('teacher', diya)
    const [teacher, nurse] = [await as('teacher'), await as('nurse')]
    const classId = classNamed('5')._id
    await teacher.insert('StudentMed', { _id: 'fall', classId, studentId: diya, shortDesc: 'A fall' })
    await teacher.call('infirmSendNurse', 'fall', null, null, null, null)
    for (const person of [teacher, nurse]) person.subscribe('infirmone', 'GRN', 'fall')
    // Diya’s own record names no allergies, so 'Peanuts' has to come from the check-up. The
    // teacher is told that something is withheld, but not what.
    expect(teacher.holds('StudentMed')).toMatchObject([{ shortDesc: 'A fall', specialNeed: 'Withheld' }])
    expect(nurse.holds('StudentMed')).toMatchObject([{ specialNeed: 'Peanuts' }])
  })
})

test('who coordinates a class doesn’t make herself its class teacher', async () => {
  const place = { schoolID: 'GRN', class: classNamed('4')._id, teacherID: listsOf('teacher').empIdf! }
  await (await as('principal')).call('insertTeachersToClass', { ...place, role: 'Coordinator' })
  // By now she has a place in the class, so what is refused is raising her role there.
  const raised = (await as('teacher')).call('insertTeachersToClass', { ...place, role: 'Class-Teacher' })
  await expect(raised).rejects.toThrow('own role')
})

test('a child can’t take away the allergies that the parents have told the school, or how the family is reached', async () => {
  const [own] = listsOf('student').stdlistKey!
  await store.change(() => store.update(Students, own!, { set: { splAbled: true, allergies: 'Peanuts' } }))
  const child = await as('student')
  await expect(child.update('Student', own!, { set: { splAbled: false }, unset: ['allergies'] })).rejects.toThrow(
    'Only a parent or the school',
  )
  // Even with this switch on, the contacts stay closed to the child, while the change of loc goes
  // through: the refusal hangs on the field, not on the child’s making changes at all.
  await switches({ optSklPStudentInfo: true })
  await expect(child.update('Student', own!, { set: { contact: [] } })).rejects.toThrow('Only a parent or the school')
  await child.update('Student', own!, { set: { loc: '18.5,73.8' } })
  const parent = await as('parent')
  await parent.update('Student', ishaan, { set: { splAbled: true, allergies: 'Milk' } })
  expect(store.get(Students, ishaan)!.allergies).toBe('Milk')
})
