/*
 * Builds the year of a small school through the service's own calls, without a browser. `as` gives
 * a client for one person and fails the test at the first call that is refused, so later steps can
 * rely on earlier ones. The steps have one order: `found`, `setUp`, `holdLessons`, `useOffices`,
 * `letTimePass`, `changeOver`, `promote` and `closeYear`, with `announce` wherever a message is
 * needed. They share no variables but the fixed ids, and everything else lives in the school's
 * records. The sums, marks and names entered here are what the journey looks for on the screens.
 */
import { expect, vi } from 'vitest'
import { collections } from '../../contract/collections.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import type { Answer, Method, Methods } from '../../contract/index.ts'
import { Store } from '../../server/core/records/store.ts'
import { connectTo } from '../client.ts'
import type { School } from '../server.ts'

/** What is done in the year of a new school, by calls: each feature's own journey walks the screens for it. */

export const year = today().slice(0, 4)
/**
 * The steps use these ids without reading them back, so they have to equal those the service gives
 * to the rows loaded. In 2025 the first would be HILL-2025-1-A.
 */
export const [oneA, oneB, route] = [`HILL-${year}-1-A`, `HILL-${year}-1-B`, `HILL-${year}-R1`]
export const nextYear = String(Number(year) + 1)
const [twoA, nextRoute] = [`HILL-${nextYear}-2-A`, `HILL-${nextYear}-R1`]
/** Kabir will change the class, Tara will leave the school, and Nila stays under a corrected name. */
export const [kabir, tara, nila] = ['HILL-1', 'HILL-2', 'HILL-3']
/**
 * An account starts with the first password and is changed to the second, which is the one `visit`
 * types for everybody.
 */
const [given, password] = ['from the office', 'orbilane']
/**
 * Days from today, negative for the past: `day(-1)` is yesterday.
 */
const day = (offset: number) => addDays(today(), offset)

/** Somebody at work, for whom every step has to succeed. */
async function as(school: School, person?: string) {
  const client = await connectTo(school, person)
  // The call is already on its way when it gets here. `what` names it in the failure, since the
  // error alone would not tell which step it came from.
  async function done<T>(what: string, asked: ReturnType<typeof client.call>) {
    const { error, result } = await asked
    expect(error, what).toBeUndefined()
    return result as T
  }
  return {
    call: <M extends Method>(method: M, ...args: Parameters<Methods[M]>) =>
      done<Answer<M>>(method, client.call(method, ...args)),
    update: (collection: string, id: string, set: object) =>
      done(collection, client.write(collection, { update: id, change: { set } })),
    insert: (collection: string, record: object) => done(collection, client.write(collection, { insert: record })),
    /** The first record with these values that a publication brings. */
    async find(values: object, publication: string, ...args: unknown[]) {
      // The records have to be there before the search. It goes through everything the client
      // holds, from earlier subscriptions too, and takes the first fit, so the values must be
      // distinctive.
      await client.subscribe(publication, ...args)
      // Compared with `===`, so this works for strings, numbers and booleans but not for lists or
      // dates.
      const fits = (record: Record<string, unknown>) => Object.entries(values).every(([key, is]) => record[key] === is)
      return [...client.documents.values()].find(fits) as { _id: string }
    },
  }
}
export type Person = Awaited<ReturnType<typeof as>>

/** Rows whose cells are parted by "|". */
async function load(by: Person, dtype: string, rows: string[], cls?: string) {
  // A cell counts by its position, so the empty ones between two bars have to stay. A sheet of
  // which even one row is refused fails the step.
  const { refused } = await by.call('load', { schl: 'HILL', dtype, cls, data: rows.map(row => row.split('|')) })
  expect(refused, `sheet ${dtype}`).toEqual([])
}

/**
 * The same pair of days is written twice. `instalment('II', -30, 29)` is 1,000 from 30 days ago to
 * 29 days ahead, and is the one running today.
 */
const instalment = (id: string, from: number, to: number) =>
  `I|FEE|Tuition||Tuition ${id}|${id}|1000|${day(from)}|${day(to)}|${day(from)}|${day(to)}|${year}`
/**
 * The lesson and its teacher are repeated as seven pairs of cells, within a span of 60 days to
 * either side of today.
 */
const period = (cls: string, lesson: string) => `I|${cls}|${day(-60)}|${day(60)}|09:00|09:40${`|${lesson}`.repeat(7)}`

/**
 * Loaded from top to bottom, so a row may name only what is there already: the classes name the
 * teacher T1 and the fee FEE, and the places on the bus name the route and the stop. Nila is given
 * no place on the bus. Her surname is entered wrongly on purpose of the story, and `changeOver`
 * corrects it.
 */
const sheets: [dtype: string, rows: string[], cls?: string][] = [
  ['0', ['I|T1||Leela Rao|Female', 'I|T2||Omar Khan|Male', 'I|T3||Dinu Pawar|Male']],
  ['1', ['Kabir Sen', 'Tara Bose', 'Nila Ayer'].map((name, i) => `I|${i + 1}|A${i + 1}||||${name}||||${day(-60)}`)],
  ['5', [instalment('I', -60, -31), instalment('II', -30, 29), instalment('III', 30, 90)]],
  ['6', ['I|ENG|English|Language|sub']],
  ['7', ['I|TERM1|First Term']],
  ['2', ['Insert|1|A||||||||||||T1||FEE', 'Insert|1|B||||||||||||T2||FEE']],
  ['3', [1, 2, 3].map(id => `I|1|A||${id}|||${id}|${day(-60)}`)],
  ['12', ['I|1|A||ENG|False|T1', 'I|1|B||ENG|False|T2']],
  ['24', ['U|TERM1||100'], oneA],
  ['9', [period('1-A', 'Reading|T1'), period('1-B', 'Spelling|T2')]],
  ['18', ['I|S1|Far Field|18.6, 73.9']],
  ['17', ['I|R1||Field Line||T3']],
  ['30', ['I|R1||S1||07:10|14:20|1']],
  ['19', [1, 2].map(id => `I|R1||${id}||${day(-60)}||S1`)],
]

/**
 * The keys are user names, and each `employeeId` has to match a row of the first sheet. The rest
 * is passed on as it stands when the role is given.
 */
const employees = {
  leela: { employeeId: 'T1', teacher: true },
  omark: { employeeId: 'T2', teacher: true, superApprover: true },
  dinup: { employeeId: 'T3', driver: true, driverOf: route },
}

/** Answers the first administrator of a school that has nothing else. */
export async function found(school: School) {
  const first = { adminName: 'Ila Roy', adminEmail: ['ila@hill.example'] }
  const founding = { schoolID: 'hill', schoolName: 'Hill Side', ...first, year: today().slice(0, 4) }
  await (await as(school, 'operator')).call('insScl', founding)
  // Answers undefined until the mail has come, which lets `waitUntil` ask again for up to 15
  // seconds.
  const token = () => school.sentTo('ila@hill.example')[0]?.body.match(/token=(\S+)/)?.[1]
  await vi.waitUntil(token, 15_000)
  // Begins without a person. The client that sets the password is the one the later steps use as
  // the office.
  const office = await as(school)
  await office.call('resetPassword', token()!, password)
  return office
}

async function choosePassword(school: School, username: string) {
  const person = await as(school)
  await person.call('signIn', username, given)
  await person.call('changePassword', given, password)
}

/** People, classes, timetable, fees and bus, and an account for each employee and family. */
export async function setUp(school: School, office: Person) {
  // The sheets come first, because the accounts below refer to the employees, the route and the
  // students in them.
  for (const [dtype, rows, cls] of sheets) await load(office, dtype, rows, cls)
  for (const [username, duties] of Object.entries(employees)) {
    await office.call('usrInSchool', [username, `${username}@hill.example`, given])
    await choosePassword(school, username)
    // The role is given by the account's id, which the service chose, so it is looked up by the
    // user name.
    const userId = (await office.call('getuserlistp')).find(user => user.username === username)!.rid
    await office.call('users.roleUpdate', { userId, schoolId: 'HILL', oDate: new Date(), employee: true, ...duties })
  }
  for (const id of ['1', '2', '3']) {
    await office.call('addUsrCls', `family${id}`, '', given, `HILL-${id}`, id, 'Parent', 'HILL')
    await choosePassword(school, `family${id}`)
  }
}

/** Attendance, homework with an answer, and a test that ends in a report card. */
export async function holdLessons(school: School) {
  const teacher = await as(school, 'leela')
  // Just Nila is checked. Kabir and Tara are the ones who later find an absence for yesterday.
  const marks = [kabir, tara, nila].map(_id => ({
    _id,
    checked: _id === nila,
    checkedN: false,
    checkedN1: '',
    checkedN2: false,
  }))
  await teacher.call('absRecord', 'HILL', oneA, day(-1), marks, 'All Day', '')

  const task = { shortDesc: 'My street', subId: 'ENG', docType: 'Essay', gradeId: 'Grade1', longDesc: 'Describe it.' }
  await teacher.insert(collections.ClassHomeWork, {
    _id: 'street',
    classId: oneA,
    ...task,
    evaluated: false,
    reuse: false,
  })
  // The homework is given its days and shown to the class before the family answers it.
  await teacher.call('chgdtclshomeworkid', 'street', day(-1), day(2))
  await teacher.call('showclshomeworkid', 'street')
  const family = await as(school, 'family1')
  await family.call('insStdHomeWork', { parentId: 'street', studentId: kabir, ansDesc: 'It has a banyan tree.' })

  await teacher.call('internalR2', {
    classId: oneA,
    termId: 'TERM1',
    subId: 'ENG',
    description: 'Dictation',
    descriptionLong: 'Twenty words',
    observationDate: day(-2),
    status: 'Draft',
    typeOfMark: 'Mark',
    maxMarks: 20,
    stdMarks: [17, 12, 19].map((mark, place) => ({ stdId: `${place + 1}`, stdName: '-', mark, mark100: 0 })),
  })
  // Looks the sheet up at the moment it is needed, by its status, since the call that creates it
  // isn't asked for an id.
  const sheet = async (status: string) => ({
    classId: oneA,
    id: (await teacher.find({ status }, 'intResList', 'HILL', oneA))._id,
  })
  // The draft has to be final before the report card is prepared from it. The card is then filled
  // with the marks, and its status is changed last.
  await teacher.call('finalStdMarks', await sheet('Draft'), 'HILL')
  await teacher.call('intResJob2', { ctype: 'PrepLoad', c1desc: 'First Report', cclass: oneA })
  await teacher.call('loadStdMarks', await sheet('PrepLoad'), 'HILL')
  await teacher.call('statusStdMarks', await sheet('PrepLoad'), 'HILL')
}

/** Kabir and Tara each pay the first instalment, borrow a book and ride the bus. */
export async function useOffices(school: School, office: Person) {
  const driver = await as(school, 'dinup')
  // The accounts are worked out before anybody pays, so that the instalment exists which the
  // payment names.
  await office.call('createFeeList', 'HILL', '')
  for (const [studentID, bookTitle] of Object.entries({ 1: 'Moon Garden', 2: 'Salt Road' })) {
    const student = `HILL-${studentID}`
    // Pays the first instalment in full, 1,000 of 1,000, and leaves the other two open.
    await office.call('addStdFeePay', {
      fstudent: student,
      fyear: year,
      fschool: 'HILL',
      ftitle: '',
      fpayEn: dateOf(today()),
      fpayIn: 1000,
      filter1: '',
      filter2: 'Cash',
      filter3: [{ classId: oneA, paycd: 'FEE-I', outstandingToPay: 1000, amtToPay: 1000 }],
    })
    const data = [['Insert', '', `B${studentID}`, bookTitle, 'Ira Sen']]
    await office.call('loadLibBook', { schl: 'HILL', dtype: 'book', data })
    // The loan needs the id under which the book was stored, and each title occurs once.
    const bookInternalId = (await office.find({ bookTitle }, 'libBookListAll', 'HILL'))._id
    const loan = { schoolID: 'HILL', bookInternalId, studentID, returnDate: dateOf(day(7)) }
    await office.call('libAssignUpd', { ...loan, personType: 'Student' })
    await driver.call('pickChg', '', 'HILL', student, 'pick', new Date(), route, {})
  }
}

/**
 * The id is also the text: `picnic` becomes "About picnic", which the journey looks for. The
 * office only enters the message; the call that follows, made as omark, is what brings it to the
 * homes.
 */
export async function announce(school: School, office: Person, _id: string, to: string) {
  const message = { _id, school: 'HILL', appr: 'HILL', msgRole: 'SchoolAdmin', msgFor: 'Admin1', msgClass: [to] }
  await office.insert(collections.MessagesTemp, {
    ...message,
    msgType: 'WebApp',
    stdTeachMsg: ['Students'],
    message: `<p>About ${_id}</p>`,
  })
  await (await as(school, 'omark')).call('addMessages', _id, '')
}

/**
 * A place that ends on the day it was entered costs nothing, so the rolls become as old as they say. Answers the
 * administrator, who signs in again.
 */
export async function letTimePass(school: School) {
  // The service is down while the records are changed directly, and the store is closed before the
  // next start, so the two never work on the same data at once.
  await school.kill()
  const store = new Store(school.data)
  await store.change(() => {
    for (const aClass of store.find('Classyear', { schoolID: 'HILL' }))
      store.put('Classyear', {
        ...aClass,
        studentList: aClass.studentList?.map(line => ({ ...line, enteredOn: line.doj })),
      })
  })
  await store.close()
  await school.start()
  return as(school, 'HILLAdmin')
}

/** The accounts follow when the office has the fees worked out again. */
export async function changeOver(office: Person) {
  // Moves only student 1. Tara's record is kept and merely set inactive, which is why her past can
  // still be shown.
  await office.call('stdMoveGroup', { schoolID: 'HILL', idSelected: oneA, toClass: oneB, studentName: ['1'] })
  await office.update(collections.Student, tara, { status: false })
  // The same number as before, 3, so the row corrects Nila's name instead of adding a student.
  await load(office, '1', ['I|3|A3||||Nila Iyer'])
  await office.call('createFeeList', 'HILL', '')
}

/** Next year's fee, class and route stand beside this year's, and those who stay are in both. */
export async function promote(office: Person) {
  await office.update(collections.School, 'HILL', { nextYearStDt: dateOf(day(1)) })
  // The two days are written twice, as in `instalment`: from 100 to 190 days ahead.
  const days = [100, 190, 100, 190].map(day).join('|')
  await load(office, '5', [`I|NEXT|Tuition||Tuition IV|IV|1500|${days}|${nextYear}`])
  await load(office, '2', [`Insert|2|A|||||${nextYear}|||||||T1||NEXT`])
  await office.call('insBusRoute', { schoolID: 'HILL', year: nextYear, class1: 'R1', classDescription: 'Field Line' })
  // Both old classes lead into the one new class. They stay open beside it until `closeYear`.
  for (const [idSelected, toClass] of [
    [oneA, twoA],
    [oneB, twoA],
    [route, nextRoute],
  ] as const)
    await office.call('stdPromoGroup', { schoolID: 'HILL', idSelected, toClass, allStd: true })
}

export async function closeYear(school: School, office: Person) {
  // The new year becomes the current one before the old classes and the route are closed. The fees
  // come last, so that they are worked out from the closed classes: what had not begun by now is
  // no longer owed.
  await office.update(collections.School, 'HILL', { currYear: nextYear })
  for (const id of [oneA, oneB, route]) await office.update(collections.Classyear, id, { status: false })
  await announce(school, office, 'uniforms', twoA)
  await office.call('createFeeList', 'HILL', '')
}
