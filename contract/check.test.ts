/*
 * Feeds records and updates, as forms might send them, to checkRecord and checkChange and compares
 * what comes back: either the converted value or the problems in the words that people read. Most
 * cases use schemas of the application itself, so a changed label, limit or required field there
 * can fail a case here. Each table pairs a schema or a change with its outcome and has one test
 * body. The cases work on plain values in memory and don't depend on each other.
 */
import { describe, expect, it } from 'vitest'
import { SchemaUser } from './accounts/user.ts'
import { SchemaWrkFlw } from './accounts/workflow.ts'
import { SchemasInternalR } from './attendance/absenceNotes.ts'
import { checkChange, checkRecord } from './check.ts'
import { AbtClass, StopPoint } from './classes/classyear.ts'
import { SchemaFee } from './fees/records.ts'
import type { Schema } from './fields.ts'
import { ImgGal } from './people/pictures.ts'
import { ContactSchema, StudentSchema } from './people/student.ts'
import { SchemasClassResults } from './results/records.ts'
import { SchemasschoolForm } from './setup/school.ts'
import { SklWebCard, SklWebSchema } from './website/webPage.ts'

/**
 * Midnight in UTC, whatever the time zone of the machine. A date text such as 2015-02-28 must
 * convert to exactly this moment.
 */
const day = (text: string) => new Date(`${text}T00:00:00Z`)
/**
 * Gives undefined when the check found no problems, so a case that expects a refusal fails if its
 * record is accepted.
 */
const texts = (checked: { problems?: { text: string }[] }) => checked.problems?.map(problem => problem.text)

/**
 * A fee entry with its dates filled in. The case about a missing end date blanks validEn alone, so
 * that the problem can be traced to that field.
 */
const fee = {
  title: 'Tuition',
  uniqueId: 'T1',
  payIn: 100,
  year: '2026',
  paySt: '2026-06-01',
  payEn: '2026-08-31',
  validSt: '2026-06-01',
  validEn: '2026-06-30',
}
const template = {
  _id: 'GRN-A',
  schoolID: 'GRN',
  creationId: 'u1',
  creationBy: 'Asha',
  creationDate: new Date(),
  code: 'A',
  desc: 'Annual',
  payNet: 100,
  feeObj: [fee],
}
const request = { schoolID: 'GRN', creationId: 'u1', creationBy: 'Asha', creationDate: new Date(), wrkType: 'EnrollA' }
/**
 * Cases spread this pupil and override what they are about. Its status and date of joining are
 * required: without them, StudentSchema refuses a new record.
 */
const pupil = { schoolID: 'GRN', studentID: 'S1', admissionNo: '7', status: true, doj: day('2024-06-01') }

describe('a new record', () => {
  // Blanks are removed before the schema sees the record. In the case of the empty form fields,
  // the house holds only a blank text and goes as a whole, the contact without a name goes too,
  // and electives shrinks from two entries to one. A list that was empty from the start stays,
  // because it may be meant as such. Free-form fields are passed over by this step, so the blank
  // feeId survives.
  it.each<[string, Schema, object, object]>([
    [
      'drops what the schema does not name, but keeps the id',
      SchemasschoolForm,
      { _id: 'GRN', currYear: '2026', optSklAllowTeacherCreateId: true, blocked: false },
      { _id: 'GRN', currYear: '2026', optSklAllowTeacherCreateId: true },
    ],
    [
      'converts',
      StudentSchema,
      { ...pupil, admissionNo: 7, status: 'true', points: '12', dob: '2015-02-28', studentName: '  Anil ' },
      { ...pupil, points: 12, dob: day('2015-02-28'), studentName: 'Anil' },
    ],
    [
      'leaves out what a form left empty, also in lists',
      StudentSchema,
      {
        ...pupil,
        address: ' ',
        dob: '',
        house: { badgeId: '' },
        contact: [{ name: '' }, { name: 'Mohan', mailID: '' }],
        electives: ['', 'SAN'],
      },
      { ...pupil, contact: [{ name: 'Mohan' }], electives: ['SAN'] },
    ],
    ['keeps an empty list', StudentSchema, { ...pupil, contact: [] }, { ...pupil, contact: [] }],
    [
      'takes a place as longitude and latitude',
      StopPoint,
      { coordinates: [73.8, '18.5'] },
      { type: 'Point', coordinates: [73.8, 18.5] },
    ],
    [
      'leaves free-form values alone',
      SchemaWrkFlw,
      { ...request, wrkOj: { feeId: '' } },
      { ...request, wrkOj: { feeId: '' } },
    ],
  ])('%s', (_, schema, record, expected) => {
    // Compares the whole result, so a field that should have been dropped but was kept fails the
    // case.
    expect(checkRecord(schema, record)).toEqual({ value: expected })
  })

  // The record is typed as unknown because one case hands over a list in its place. Entries are
  // numbered as people see them: in the fee case, the first entry is blank and gets removed, which
  // leaves the faulty one at index 0, but its old index 1 was remembered, so the text says
  // "Breakdown 2".
  it.each<[string, Schema, unknown, string[]]>([
    [
      'fields that are missing',
      StudentSchema,
      { ...pupil, status: undefined, doj: '' },
      ['Student Status(tick for Active) is missing', 'Date of Joining is missing'],
    ],
    [
      'an empty form',
      ImgGal,
      {},
      [
        'Type is missing',
        'ID is missing',
        'Display is missing',
        'Gallery Description is missing',
        'Video-Image List is missing',
      ],
    ],
    ['a field without a label', SchemaUser, {}, ['Created At is missing']],
    [
      'long texts',
      SklWebSchema,
      { sklID: 'ABCDEFGHIJK' },
      ['School ID - School Short form to be used on Navigation Bar must have at most 10 characters'],
    ],
    ['a card without text', SklWebCard, { title: 'A' }, ['Content is missing']],
    ['half a place', StopPoint, { coordinates: [1] }, ['Coordinates must have at least 2 entries']],
    ['a place with a height', StopPoint, { coordinates: [1, 2, 3] }, ['Coordinates must have at most 2 entries']],
    [
      'a day that its month does not have',
      StudentSchema,
      { ...pupil, dob: '2015-02-31' },
      ['Date of Birth is not a date'],
    ],
    ['a date that could be two days', StudentSchema, { ...pupil, dob: '05/12/2015' }, ['Date of Birth is not a date']],
    ['a number that is none', StudentSchema, { ...pupil, points: '12 or so' }, ['Points is not a number']],
    ['a fraction', StudentSchema, { ...pupil, points: 1.5 }, ['Points must be a whole number']],
    ['a list for a record', StudentSchema, { ...pupil, house: ['RED'] }, ['House is not a record']],
    ['a text for a list', StudentSchema, { ...pupil, contact: 'Mohan' }, ['Contact List is not a list']],
    [
      'an address that is no e-mail',
      SchemaUser,
      { createdAt: new Date(), emails: [{ address: 'me', verified: true }] },
      ['Emails 1: Address must be an e-mail address'],
    ],
    [
      'an entry that lacks something, where people see it',
      SchemaFee,
      { ...template, feeObj: [{ title: '' }, { ...fee, validEn: '' }] },
      ['Fee Details Breakdown 2: Payment Window End Date is missing'],
    ],
    ['too good a rating', SchemasInternalR, { rating: 6 }, ['Rating must be at most 5']],
    [
      'marks with a fraction of a maximum',
      SchemasClassResults,
      { maxMarks: 20.5, stdMarks: [] },
      ['Max Marks must be a whole number'],
    ],
    ['what is no record', ContactSchema, [{ name: 'A' }], ["This can't be stored: it holds something else than data."]],
    [
      'more than data',
      ContactSchema,
      { name: { $ne: '' } },
      ["This can't be stored: it holds something else than data."],
    ],
  ])('refuses %s', (_, schema, record, expected) => {
    // Other problems may stand beside the expected ones, in whatever order, so a case needn't fill
    // in each required field that it isn't about.
    expect(texts(checkRecord(schema, record))).toEqual(expect.arrayContaining(expected))
  })

  it('is any data where no schema is attached', () => {
    const note = { _id: 'n1', notes: '', at: new Date(), about: [{ id: 1 }] }
    // The blank text stays, whereas a schema's text field would have lost it: with no schema,
    // nothing is converted or left out.
    expect(checkRecord(undefined, note)).toEqual({ value: note })
    // JSON.parse makes an own field of this name, while an object literal would set the prototype
    // and leave no field to find. It sits within a list to show that the check goes all the way
    // down.
    expect(checkRecord(undefined, JSON.parse('{ "a": [{ "__proto__": 1 }] }')).problems).toBeDefined()
    expect(checkRecord(undefined, { run: () => 1 }).problems).toBeDefined()
  })
})

describe('an update', () => {
  // The first case sets only points, though the schema also requires a date of joining: an update
  // isn't asked for fields that it doesn't mention. Optional fields that were set to nothing move
  // to unset, ahead of those that the change itself unsets, which gives the order address, dob,
  // house, tc. Fields that the schema doesn't name are skipped without a problem.
  it.each<[string, Schema | undefined, object, object]>([
    ['needs no more than it changes', StudentSchema, { set: { points: '5' } }, { set: { points: 5 } }],
    ['reaches into records', StudentSchema, { set: { 'house.badgeId': ' RED ' } }, { set: { 'house.badgeId': 'RED' } }],
    [
      'reaches into lists of records',
      AbtClass,
      { set: { 'termList.0.contribution': '40', 'busStop.1.loc.coordinates': [73, 18] } },
      { set: { 'termList.0.contribution': 40, 'busStop.1.loc.coordinates': [73, 18] } },
    ],
    [
      'unsets what was emptied',
      StudentSchema,
      { set: { address: ' ', dob: null, house: { badgeId: '' } }, unset: ['tc'] },
      { unset: ['address', 'dob', 'house', 'tc'] },
    ],
    [
      'changes neither the id nor what the schema does not name',
      SchemasschoolForm,
      { set: { _id: 'OWN', blocked: false, 'contact.0.secret': 1 }, unset: ['blocked', '_id'], push: { readl: 'u1' } },
      {},
    ],
    [
      'does whatever is within a free-form field',
      SchemaUser,
      { set: { 'profile.camp.show': true } },
      { set: { 'profile.camp.show': true } },
    ],
    [
      'adds checked entries',
      StudentSchema,
      { push: { contact: { name: 'Usha', x: 1 } }, addToSet: { electives: 7 } },
      { push: { contact: { name: 'Usha' } }, addToSet: { electives: '7' } },
    ],
    [
      'does anything where no schema is attached',
      undefined,
      { set: { 'a.b': '' }, push: { c: { d: 1 } } },
      { set: { 'a.b': '' }, push: { c: { d: 1 } } },
    ],
  ])('%s', (_, schema, change, expected) => {
    // Operations that end up with nothing to do are left out of the value, so a change whose paths
    // were all skipped comes back as an empty object.
    expect(checkChange(schema, change)).toEqual({ value: expected })
  })

  // Paths count entries from 0 and texts from 1, so contact.1.name is told as "Contact List 2:
  // Name". An empty path means that the change was refused as a whole, before any single field was
  // looked at.
  it.each<[string, unknown, string, string]>([
    ['to empty a required field', { set: { doj: '' } }, 'doj', 'Date of Joining is missing'],
    ['to unset one', { unset: ['status'] }, 'status', 'Student Status(tick for Active) is missing'],
    ['to leave a hole in a list', { unset: ['electives.1'] }, 'electives.1', 'Electives 2 is missing'],
    ['wrong values', { set: { 'contact.1.name': { a: 1 } } }, 'contact.1.name', 'Contact List 2: Name is not a text'],
    [
      'wrong values within new ones',
      { set: { currBadges: [{ badgeId: 'A' }] } },
      'currBadges.0.badgeDesc',
      'Curr Badges 1: Badge Desc is missing',
    ],
    ['entries for what is no list', { push: { address: 'x' } }, 'address', 'Address is not a list'],
    ['commands', { set: { 'contact.$[].name': 'A' } }, '', "This can't be stored: it holds something else than data."],
    ['other operations', { $set: { points: 5 } }, '', "This can't be stored: it holds something else than data."],
    [
      'what all objects share',
      { set: { 'house.__proto__.x': 1 } },
      '',
      "This can't be stored: it holds something else than data.",
    ],
    [
      'conditions for values',
      { addToSet: { electives: { $gt: '' } } },
      '',
      "This can't be stored: it holds something else than data.",
    ],
  ])('refuses %s', (_, change, path, text) => {
    // Looks at the first problem only, and only at its path and text; the fault that each problem
    // also carries is not compared.
    expect(checkChange(StudentSchema, change).problems?.[0]).toMatchObject({ path, text })
  })

  it('does no work without end: for paths that are too deep or too many, or for lists full of mistakes', () => {
    const many = Array.from({ length: 2000 }, (_, place) => [`electives.${place}`, 'Art'])
    // This path has 3001 steps where 20 are allowed. Splitting stops after 21 pieces, which is
    // enough to tell that it is too long.
    expect(checkChange(undefined, { set: { [`a${'.a'.repeat(3000)}`]: 1 } }).problems).toHaveLength(1)
    // Each of the 2000 paths would be fine by itself, but a change may hold 1000 at most. The
    // single problem shows that it was refused as a whole.
    expect(checkChange(StudentSchema, { set: Object.fromEntries(many) }).problems).toHaveLength(1)
    // In a short list, each wrong entry is told, so that people can mend them all at once.
    expect(checkChange(StudentSchema, { set: { electives: [true, true] } }).problems).toHaveLength(2)
    // A long list must not yield a problem for each of its 5000 entries. No mayLack is passed
    // here; with one, checkValue wouldn't stop at the first problem, as that one might be waived
    // and hide the others.
    expect(checkChange(StudentSchema, { set: { electives: Array(5000).fill(true) } }).problems).toHaveLength(1)
  })
})
