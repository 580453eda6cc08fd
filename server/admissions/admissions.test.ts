/*
 * Follows an application for admission from the visitor's first draft to its end, through the same
 * calls and subscriptions that a browser would use. Small helpers apply, take a step and read the
 * stored record back, so that a test can compare what a reader is shown with what is kept. All
 * tests share one sample school and its options: whoever closes admissions or changes the year has
 * to put it back, or later applications would fail or carry the wrong year.
 */
import { describe, expect, test } from 'vitest'
import {
  type Application,
  ageOn,
  beginning,
  type NewApplication,
  type Status,
} from '../../contract/admissions/application.ts'
import { Applications } from '../../contract/admissions/kinds.ts'
import { mailOf } from '../../contract/admissions/mails.ts'
import { pairsOf, type StepName } from '../../contract/admissions/stages.ts'
import { addDays, addMonths, dateOf, today } from '../../contract/days.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { addDraft } from './applications.ts'

const { store, as, sentTo } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>

const refused = 'You are not authorised'
const child = { applicationForClass: '1', dateOfBirth: dateOf('2020-03-04') }
/**
 * Valid answers that each test varies. The last name holds markup on purpose, so the receipt can
 * be checked for escaping, and the year 1999 is a claim that the stored draft must not repeat.
 */
const answers = {
  ...child,
  studentFirstName: 'Mira',
  studentLastName: '<b>Rao</b>',
  contactNumber: '9000000001',
  ...({ gender: 'Female', previous: 'No', studDouble: 'No', studSibling: 'No', agreetnc: true } as const),
  ...beginning('GRN', '1999', child),
  formPass: 'blue door',
}

/**
 * Reads the record anew each time; the object that apply returns shows only the state just after
 * applying.
 */
const stored = (id: string) => store.need(Applications, id)
const sampled = (applicationStatus: Status) => store.first(Applications, { applicationStatus })!

/**
 * Without a visitor given, each call comes from a new one, so applications don't share a sender by
 * accident.
 */
async function apply(more: Partial<NewApplication> = {}, visitor?: Person) {
  visitor ??= await as()
  return { visitor, of: stored((await visitor.call('stage1Insert', { ...answers, ...more })).id) }
}

/**
 * Sends the field and value pairs that belong to a step. The name 'somebody else' is passed along
 * as the one who acts, and a later test shows that the server stores the real name instead.
 */
function take(who: Person, { applicationID, _id }: Application, step: StepName, reason?: string) {
  const [field, value, ...more] = pairsOf(step, reason, 'somebody else')
  return who.call('updateStageStatus', applicationID, _id, field, value, ...(more as [string?]))
}

// Age changes on the birthday itself: six on 4 March, still five the day before. A child born on
// 29 February turns six on 1 March in a year without that day.
test.each([
  ['2026-03-04', '2020-03-04', 6],
  ['2026-03-03', '2020-03-04', 5],
  ['2026-02-28', '2020-02-29', 5],
  ['2026-03-01', '2020-02-29', 6],
])('on %s a child born on %s is %i', (day, born, age) => expect(ageOn(day, born)).toBe(age))

describe('applying', () => {
  test('makes a draft whatever is claimed, and keeps the password as a hash', async () => {
    // The claimed status and stage must both be overwritten, or a visitor could admit a child by
    // applying.
    const { of } = await apply({ applicationStatus: 'Admitted Successfully', stageCreateApplication: 'Completed' })
    const { currYear } = store.need(Schools, 'GRN')
    expect(of).toMatchObject({ applicationStatus: 'Draft', stageCreateApplication: 'Progress', currYear })
    expect(of.applicationID).toMatch(new RegExp(`^GRN${currYear}1\\d{5}$`))
    // Searches the whole record as text, so the password may not turn up in another field either.
    expect(JSON.stringify(of)).not.toContain('blue door')
  })

  test('draws again when a number is taken', async () => {
    // The first draw takes 0 and gets 10000. The second also takes 0, finds that number in use and
    // goes on to 0.5, which gives 55000. A fourth draw would find the list empty.
    const lots = [0, 0, 0.5]
    const draw = () => addDraft(store, answers, new Date(), () => lots.shift()!).applicationID.slice(-5)
    expect(await store.change(() => [draw(), draw()])).toEqual(['10000', '55000'])
  })

  // Each case spoils one answer of an otherwise valid application, so the refusal can only come
  // from that one.
  test.each<[Partial<NewApplication>, string]>([
    [{ schoolId: 'MINI' }, 'closed'],
    [{ agreetnc: false }, 'agree'],
    [{ applicationForClass: '12' }, 'no applications for this class'],
    [{ dateOfBirth: dateOf(addDays(today(), 3)) }, 'future'],
    [{ contactEmail: 'nowhere' }, 'e-mail address'],
  ])('with %o is refused', (more, why) => expect(apply(more)).rejects.toThrow(why))

  test('is found again by number or address with its password, but not by guessing on and on', async () => {
    const { visitor, of } = await apply({ contactEmail: 'Twins@home.example' })
    await apply({ contactEmail: 'twins@home.example' })
    await apply({ contactEmail: 'twins@home.example', formPass: 'another' })
    // The defaults for number and address match no application, so a call that gives neither shows
    // that the password alone finds nothing.
    const find = async (accessCode: string, appid = 'AAAAAA', email = '9999999') =>
      (await visitor.call('accessCodeAdm', { accessCode, appid, email, schoolId: 'GRN' })).data
    expect(await find('blue door', of.applicationID)).toMatchObject([{ _id: of._id, status: 'Draft' }])
    // Three applications have this address in differing case, but only two share the password, so
    // two come back.
    expect(await find('blue door', undefined, 'TWINS@home.example')).toHaveLength(2)
    expect(await find('blue door')).toEqual([])
    // These run at once and Promise.all fails on a single rejection, so all ten wrong guesses must
    // still be answered. The limit shows only at the last guess below.
    await Promise.all(Array.from({ length: 10 }, (_, guess) => find(`guess ${guess}`, of.applicationID)))
    await find('guess 11', of.applicationID)
    await expect(find('guess 12', of.applicationID)).rejects.toThrow('wait ten seconds')
  })

  test('under a family’s address, and guessing from its network without pause, keeps the family from nothing', async () => {
    // The family is known by a device cookie and the stranger has none, which lets the server tell
    // them apart on one network.
    const [stranger, family] = [await as(), await as(undefined, { cookie: `device=${'f'.repeat(43)}` })]
    const email = 'family@home.example'
    const makeUp = () => apply({ contactEmail: email, formPass: 'red door' }, stranger)
    // Made-up applications are put both before and after the family's, so it can't be lost by
    // being either the oldest or the newest under the address.
    for (let count = 0; count < 9; count++) await makeUp()
    const { of } = await apply({ contactEmail: email }, family)
    for (let count = 0; count < 9; count++) await makeUp()
    const find = async (who: Person, accessCode = 'blue door') =>
      (await who.call('accessCodeAdm', { accessCode, appid: '', email, schoolId: 'GRN' })).data
    expect(await find(await as())).toMatchObject([{ _id: of._id }])

    // allSettled is needed because some guesses may be answered and others refused; only the last
    // one has to be rejected.
    const guesses = await Promise.allSettled(Array.from({ length: 15 }, (_, guess) => find(stranger, `guess ${guess}`)))
    expect(guesses.at(-1)).toMatchObject({ status: 'rejected' })
    // The stranger has used up the guesses by now, but the family's own device still gets in.
    expect(await find(family)).toMatchObject([{ _id: of._id }])

    // Nor does a made-up one get its maker more guesses at the family's.
    const maker = await as(undefined, { cookie: `device=${'m'.repeat(43)}` })
    const { of: madeUp } = await apply({ contactEmail: email, formPass: 'red door' }, maker)
    // This is the family's right password, and it gives the maker an empty list instead of the
    // family's application.
    expect(await find(maker)).toEqual([])
    // Eighteen other made-up ones share this address and password, yet exactly one is returned:
    // the one from the maker's own device.
    expect(await find(maker, 'red door')).toMatchObject([{ _id: madeUp._id }])
  })
})

describe('an application', () => {
  // The undefined case is a visitor who isn't signed in; the others are signed in but don't work
  // in admissions.
  test.each([undefined, 'parent', 'teacher', 'own'])(
    'reaches %s by its id alone, without the office’s notes',
    async name => {
      const [reader, { _id }] = [await as(name), sampled('Admitted Successfully')]
      // The whole list is refused both as a subscription and as a call, while the single record
      // opens to whoever knows its id.
      expect(reader.subscribe('admissionStuentRecord', 'GRN')).toBe(false)
      const everything = { schoolId: 'GRN', year: '', startDate: '', endDate: '' }
      await expect(reader.call('getAdmissionData', everything)).rejects.toThrow()
      reader.subscribe('admissionStuentRecordOne', '', _id)
      expect(reader.holds('Admissions')).toMatchObject([{ _id, paymentAmount: 25_000 }])
      for (const field of ['interviewInternalNotes', 'notesForDocs'])
        expect(reader.holds('Admissions')[0]).not.toHaveProperty(field)
    },
  )

  test('never gives its password away', async () => {
    const { visitor, of } = await apply()
    // The hash is kept from the office as well as from the visitor, and from the data table as
    // well as from the single record.
    for (const reader of [visitor, await as('principal')]) {
      reader.subscribe('admissionStuentRecordOne', 'GRN', of._id)
      expect(reader.holds('Admissions')[0]).not.toHaveProperty('formPass')
    }
    const everything = { schoolId: 'GRN', year: '', startDate: '', endDate: '' }
    expect((await (await as('admissions')).call('getAdmissionData', everything))[0]).not.toHaveProperty('formPass')
  })

  test('is corrected only as a draft, and only in its sections', async () => {
    const { visitor, of } = await apply()
    const write = (set: Partial<Application>) => visitor.update('Admissions', of._id, { set })
    await write({ fatherName: 'Anil Rao' })
    expect(stored(of._id)).toMatchObject({ fatherName: 'Anil Rao', modiDate: expect.any(Date) })
    // Tried one by one, so that each field is refused by itself and not because of a neighbour.
    const others = [
      { applicationStatus: 'Submitted' },
      { formPass: 'x' },
      { othComm: 'x' },
      { paymentReceiptNoParent: 'x' },
    ] as const
    for (const set of others) await expect(write(set)).rejects.toThrow(refused)
    // Born nine years ago today, the child is nine, which shows that the age is worked out again
    // when the date of birth is corrected.
    const born = dateOf(addMonths(today(), -9 * 12))
    await write({ dateOfBirth: born })
    expect(stored(of._id).age).toBe(9)
    await take(visitor, of, 'submit')
    // Submitting closes the draft to its applicant, even for the address. The office can still
    // correct that, as the next write shows.
    await expect(write({ fatherName: 'Other' })).rejects.toThrow(refused)
    await expect(write({ contactEmail: 'other@home.example' })).rejects.toThrow(refused)
    await (await as('admissions')).update('Admissions', of._id, { set: { contactEmail: 'right@home.example' } })
    expect(stored(of._id).contactEmail).toBe('right@home.example')
  })

  // Covers the attached documents and the note on a payment, which stay open to the applicant
  // longer than the other answers do.
  test.each<Partial<Application>>([{ attachURLMulti: [] }, { paymentReceiptNoParent: 'Paid in cash' }])(
    'takes %o from the applicant only until the office has verified it',
    async set => {
      const write = async (status: Status, name?: string) =>
        (await as(name)).update('Admissions', sampled(status)._id, { set })
      await write('Documents Verification')
      // From these stages on the applicant is refused, while the office may still write in the
      // first of them.
      for (const status of ['Payments Successful', 'Admitted Successfully'] as const)
        await expect(write(status)).rejects.toThrow(refused)
      await write('Payments Successful', 'admissions')
    },
  )

  test('takes each step only from the right party at the right stage', async () => {
    const [{ visitor, of }, office] = [await apply(), await as('admissions')]
    // Even the office can't set the final status directly; it has to go through the steps. The
    // call is only started here, and its refusal is awaited below.
    const claim = office.call(
      'updateStageStatus',
      of.applicationID,
      of._id,
      'applicationStatus',
      'Admitted Successfully',
    )
    await expect(claim).rejects.toThrow(refused)
    await take(visitor, of, 'submit')
    for (const who of [visitor, await as('teacher'), await as('own')])
      await expect(take(who, of, 'select')).rejects.toThrow(refused)
    // The office is the right party, but admitting doesn't follow on a submitted application, so
    // the refusal names the status.
    await expect(take(office, of, 'admit')).rejects.toThrow('while the status is "Submitted"')
    for (const step of ['select', 'schedule', 'beginInterview'] as const) await take(office, of, step)
    // Rejecting after an interview needs more than the right stage: it goes through once the notes
    // and the interviewer are filled in below.
    await expect(take(office, of, 'rejectStudent', 'Too young')).rejects.toThrow('not ready')

    const { _id: interviewTeacher, teacherName } = store.first(Employees, { schoolID: 'GRN' })!
    await office.update('Admissions', of._id, { set: { interviewInternalNotes: 'Shy', interviewTeacher } })
    await take(office, of, 'rejectStudent', 'Too young')
    // rejectedBy holds the name of the signed-in user and not the one that take sends along. The
    // interviewer's name is filled in from the id that was written.
    expect(stored(of._id)).toMatchObject({
      applicationStatus: 'Rejected',
      rejectNote: 'Too young',
      rejectedBy: 'Pooja Malhotra',
      interviewTeacherName: teacherName,
    })
    // With the employee gone the name can't be looked up any more, so a later write to the
    // application must leave the stored name alone.
    await store.change(() => store.withoutRules.remove(Employees, interviewTeacher))
    await office.update('Admissions', of._id, { set: { othComm: 'Try again next year' } })
    expect(stored(of._id)).toMatchObject({ interviewTeacherName: teacherName })
  })

  test.each<[Status, StepName]>([
    ['Submitted', 'withdraw'],
    ['Documents Verification', 'withdrawUnpaid'],
  ])('in %s is withdrawn for good', async (status, step) => {
    const of = sampled(status)
    // A visitor without an account may withdraw, and the reason given is kept with the
    // application.
    await take(await as(), of, step, 'We move')
    expect(stored(of._id)).toMatchObject({ applicationStatus: 'Withdrawn', withdrawNote: 'We move' })
    await expect(take(await as('admissions'), of, 'select')).rejects.toThrow('Withdrawn')
  })
})

test('a visitor can have the receipt sent and nothing else; the office writes to applicants only', async () => {
  const { visitor, of } = await apply({ contactEmail: 'rao@home.example' })
  // The expected receipt is built with the same function, because a visitor's mail is accepted
  // only if text, subject and address all agree with it.
  const receipt = mailOf('receipt', of, store.need(Schools, 'GRN').schoolName!)
  // A draft has no receipt yet, so the very same letter is refused before submitting and sent
  // after it.
  await expect(visitor.call('sendIntMail', receipt)).rejects.toThrow(refused)
  await take(visitor, of, 'submit')
  for (const other of [{ msg: 'Pay here' }, { msub: 'Pay here' }, { emailCheck: 'else@home.example' }])
    await expect(visitor.call('sendIntMail', { ...receipt, ...other })).rejects.toThrow(refused)
  const office = await as('admissions')
  // The office is freer in what it writes, but not in whom it writes to: the address must belong
  // to an application.
  await expect(office.call('sendIntMail', { ...receipt, emailCheck: 'else@home.example' })).rejects.toThrow(
    'No application',
  )
  await visitor.call('sendIntMail', receipt)
  // The markup in the last name arrives escaped, so it is shown as text and not carried out by the
  // mail program.
  expect(sentTo('rao@home.example')).toMatchObject([{ body: expect.stringContaining('Mira &lt;b&gt;Rao') }])
})

test('the office’s message goes with the invitation to the interview, and with no other mail', async () => {
  const [{ of }, office] = [await apply({ contactEmail: 'sen@home.example' }), await as('admissions')]
  await office.update('SchoolOpt', 'GRN', { set: { admitMessageForInterview: '<p>Bring two photos</p>' } })
  // Both letters go to the same address, so the filter below would find two if the message were
  // added to every mail.
  for (const name of ['interview', 'welcome'] as const)
    await office.call('sendIntMail', mailOf(name, of, 'Green Valley'))
  const told = sentTo('sen@home.example').filter(letter => letter.body.includes('<p>Bring two photos</p>'))
  expect(told).toMatchObject([{ body: expect.stringContaining('We have scheduled an Interview') }])
})

test('the data table keeps to the year and the days', async () => {
  const office = await as('admissions')
  const count = async (year: string, startDate = '', endDate = '') =>
    (await office.call('getAdmissionData', { schoolId: 'GRN', year, startDate, endDate })).length
  const first = addDays(today(), -28)
  // All sample applications belong to the year of admission, which differs from the school's
  // current year: that one finds none.
  expect(await count(store.need(SchoolOptions, 'GRN').admitYear!)).toBe(store.count(Applications))
  expect(await count(store.need(Schools, 'GRN').currYear!)).toBe(0)
  // The first and last day are both included, so a range of a single day finds the one application
  // made on it.
  expect([await count('1990'), await count('', first, first)]).toEqual([0, 1])
})

describe('the options', () => {
  test('let the office close admissions, but switch nothing else', async () => {
    const [{ visitor, of }, office] = [await apply(), await as('admissions')]
    await expect(office.update('SchoolOpt', 'GRN', { set: { optSclWeb: false } })).rejects.toThrow(refused)
    await expect((await as('own')).update('SchoolOpt', 'GRN', { set: { admitYear: '1' } })).rejects.toThrow(refused)
    // Yesterday as the last day means that admissions are over today.
    const admitEnd = dateOf(addDays(today(), -1))
    await office.update('SchoolOpt', 'GRN', { set: { admitEnd } })
    expect(await visitor.call('chkAdmOpt', 'GRN')).toEqual({ open: false })
    // A draft begun in time can't be submitted after the end, but the applicant can still open and
    // read it.
    await expect(take(visitor, of, 'submit')).rejects.toThrow('closed')
    visitor.subscribe('admissionStuentRecordOne', '', of._id)
    expect(visitor.holds('Admissions')).toHaveLength(1)
    visitor.subscribe('schoolAdmitOpts', 'GRN')
    expect(visitor.holds('SchoolOpt')).toMatchObject([{ admitEnd }])
    // Takes the end away again, so that admissions are open for the check below and for the tests
    // that follow.
    await office.update('SchoolOpt', 'GRN', { unset: ['admitEnd'] })

    expect(await visitor.call('chkAdmOpt', 'GRN')).toMatchObject({ open: true })
    // The school's own switch closes admissions whatever the dates say. It is set straight in the
    // store, as the office may not change it.
    await store.change(() => store.update(SchoolOptions, 'GRN', { set: { optSchoolAdmissions: false } }))
    expect(await visitor.call('chkAdmOpt', 'GRN')).toEqual({ open: false })
    await store.change(() => store.update(SchoolOptions, 'GRN', { set: { optSchoolAdmissions: true } }))
  })

  test.each([undefined, 'parent', 'teacher', 'own'])(
    'tell %s what is asked, but not the office’s plans',
    async name => {
      const [reader, office] = [await as(name), await as('admissions')]
      // Fills the message first, because a field that is empty for everybody would prove nothing
      // about who may read it.
      await office.update('SchoolOpt', 'GRN', { set: { admitMessageForInterview: 'Come early' } })
      for (const each of [reader, office]) each.subscribe('schoolAdmitOpts', 'GRN')
      // The switches beginning with opt are left out, so only the remaining fields are compared.
      const told = () => Object.keys(reader.holds('SchoolOpt')[0]!).filter(field => !field.startsWith('opt'))
      expect(told()).toEqual(expect.arrayContaining(['admitClass', 'medicalDetailsOpt', 'admitTerms']))
      for (const field of ['classVacencies', 'admitMessageForInterview']) {
        expect(told()).not.toContain(field)
        expect(office.holds('SchoolOpt')[0]).toHaveProperty(field)
      }
    },
  )

  // The last argument of the update decides: 'change' leaves earlier applications in their year,
  // while 'slip' also moves those that came in under the wrong one.
  test('correct the year of the applications that came in under a wrong one', async () => {
    const office = await as('admissions')
    const { admitYear, admitOpen } = store.need(SchoolOptions, 'GRN')
    const earlier = store.count(Applications, { admitYear })
    await office.update(
      'SchoolOpt',
      'GRN',
      { set: { admitYear: '2072', admitOpen: dateOf(today()) } },
      undefined,
      'change',
    )
    const { of } = await apply()
    // The new application gets 2072 and the count for the old year stays as it was, so the change
    // moved none of the earlier ones.
    expect([of.admitYear, store.count(Applications, { admitYear })]).toEqual(['2072', earlier])
    await office.update('SchoolOpt', 'GRN', { set: { admitYear } }, undefined, 'slip')
    // After the slip the same application carries the former year, though nobody has written to it
    // directly.
    expect(stored(of._id).admitYear).toBe(admitYear)
    await office.update('SchoolOpt', 'GRN', { set: { admitOpen } })
  })

  // Only the year is given here, and the other switches must come out as true: options that start
  // to exist may not hide parts of the school that were shown before.
  test('of a school that had none leave everything shown', async () => {
    await (await as('own')).insert('SchoolOpt', { schoolId: 'OWN', admitYear: '2030' })
    expect(store.need(SchoolOptions, 'OWN')).toMatchObject({ admitYear: '2030', optSclWeb: true, optSchoolFee: true })
  })
})

test('an application is submitted with its receipt, and also where no mail can go', async () => {
  const submit = async (contactEmail: string) => {
    const { visitor, of } = await apply({ contactEmail })
    const [field, value, ...more] = pairsOf('submit')
    // The four places are always filled, with undefined where the step has fewer pairs, so that
    // the wish for a mail lands in the argument after them.
    const rest = [more[0], more[1], more[2], more[3]] as const
    const told = await visitor.call('updateStageStatus', of.applicationID, of._id, field, value, ...rest, {
      mail: 'receipt',
    })
    // Checked for both addresses: a receipt that can't be sent doesn't hold up the submission, and
    // the answer only tells that no mail went out.
    expect(stored(of._id).applicationStatus).toBe('Submitted')
    return told
  }
  expect(await submit('mira@home.example')).toBe('Mail Sent!')
  expect(sentTo('mira@home.example')[0]?.subject).toBe('Admission application receipt')
  expect(await submit('')).toMatch('No mail was sent.')
})
