// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import { SchemaUser } from '../../../contract/accounts/user.ts'
import { schemaAdmis } from '../../../contract/admissions/application.ts'
import { AbtClass } from '../../../contract/classes/classyear.ts'
import { dateOf } from '../../../contract/days.ts'
import { keptSecret, list, record, required, type Schema, text, yesNo } from '../../../contract/fields.ts'
import { StudentSchema } from '../../../contract/people/student.ts'
import { SchemasschoolForm } from '../../../contract/setup/school.ts'
import { SchlNewsItem } from '../../../contract/website/news.ts'
import { SklWebSchema } from '../../../contract/website/webPage.ts'
import { Draft } from './draft.ts'
import { Entered } from './entered.ts'
import { faultsIn, inOneSentence, ready } from './ready.ts'
import { type Shown, shownFields } from './shown.ts'

/**
 * Sets by hand what a draft needs for entering and sending. `files` is left out, so `reset()`,
 * which clears it, can't be called on a draft made here.
 */
const formOf = (schema: Schema, stored: object, fields?: string[]) => {
  const draft = new Draft('form')
  draft.stored.value = stored as Record<string, unknown>
  draft.schema = schema
  draft.shown = shownFields(schema.entries, fields)
  return draft
}

/**
 * A group becomes a pair of its key and its parts' names, nested as deep as the groups go; a plain
 * field is just its key.
 */
const names = (shown: Shown[]): unknown[] => shown.map(({ key, parts }) => (parts ? [key, names(parts)] : key))

// Two paths into one group come out as that group with two parts, while a single path into a group
// stays one field under its dotted key. `Draft.enter` looks fields up by these keys, so they also
// decide under which key an entry is held.
it.each<[string[], unknown[]]>([
  [
    ['studentName', 'house'],
    ['studentName', ['house', ['badgeId']]],
  ],
  [['contact.name', 'contact.mobileNo'], [['contact', ['name', 'mobileNo']]]],
  [['house.badgeId'], ['house.badgeId']],
])('%j shows %j', (fields, expected) => {
  expect(names(shownFields(StudentSchema.entries, fields))).toEqual(expected)
})

// The label given here, "Title", has to turn up in the sentence in place of the key `msgSubject`.
it('names what is missing as the form does', () => {
  const draft = formOf(SchlNewsItem, {})
  draft.shown = shownFields(SchlNewsItem.entries, ['msgSubject', 'msg'], { msgSubject: { label: 'Title' } })
  expect(inOneSentence(draft, faultsIn(draft, false))).toBe('Title and News are missing')
})

describe('an update', () => {
  it('sends what was touched, and keeps it from late data', () => {
    const draft = formOf(AbtClass, { classDescription: 'A', maxSeats: 30 }, ['classDescription', 'maxSeats'])
    // The draft holds the text just as typed, spaces included; only what is sent is trimmed. So
    // the field still reads " B " below, while "B" goes out.
    draft.enter('classDescription', ' B ')
    // The record is worked out as the stored values with the entered ones laid over them. That is
    // why the untouched `maxSeats` follows to 40 and the touched description doesn't move.
    draft.stored.value = { classDescription: 'Changed elsewhere', maxSeats: 40 }
    expect([draft.at('classDescription').value, draft.at('maxSeats').value]).toEqual([' B ', 40])
    expect(ready(draft, true).sent).toEqual({ set: { classDescription: 'B' } })
  })

  // Each row gives the schema, the stored record, what is entered by path, and the exact change
  // that should be sent. An empty object means that there is nothing to send.
  it.each<[string, Schema, object, Record<string, unknown>, unknown]>([
    ['unsets what was emptied', AbtClass, { section: 'A' }, { section: '' }, { unset: ['section'] }],
    ['reaches into groups', SchemaUser, {}, { 'profile.userName': 'Asha' }, { set: { 'profile.userName': 'Asha' } }],
    [
      'sends lists whole',
      StudentSchema,
      { contact: [{ name: 'Usha' }, { name: 'Mohan' }] },
      { 'contact.1.name': 'Mo' },
      { set: { contact: [{ name: 'Usha' }, { name: 'Mo' }] } },
    ],
    ['leaves a secret alone that was not told', SchemasschoolForm, {}, { pcloudkey: keptSecret }, {}],
    [
      'takes a secret away',
      SchemasschoolForm,
      { pcloudkey: keptSecret },
      { pcloudkey: undefined },
      { unset: ['pcloudkey'] },
    ],
    ['leaves out what no longer shows', AbtClass, {}, { enrollAuto: true, enroll: false }, { set: { enroll: false } }],
    [
      'keeps what was written before a “No” hid it',
      schemaAdmis,
      { previous: 'Yes', previousSchool: 'Riverside' },
      { previousSchool: 'Riverside', previous: 'No' },
      { set: { previous: 'No' } },
    ],
  ])('%s', (_, schema, stored, entered, sent) => {
    // Cuts a path at its first list index, since a list is shown and sent as one field:
    // "contact.1.name" becomes "contact", but "profile.userName" stays whole. The set drops
    // repeats.
    const draft = formOf(schema, stored, [...new Set(Object.keys(entered).map(key => key.replace(/\.\d.*/, '')))])
    // The order of the keys counts: in the last row `previousSchool` is entered while it still
    // shows, and only then does "No" hide it.
    for (const [path, value] of Object.entries(entered)) draft.enter(path, value)
    expect(ready(draft, true).sent).toEqual(sent)
  })

  // Members carry an `_id`, by which an entry can be found again when the list has changed; the
  // contacts further down have none.
  const [a, b, c] = ['A', 'B', 'C'].map(_id => ({ _id, studentID: _id }))
  const left = { ...b, dol: dateOf('2026-09-01') }
  const [usha, mohan] = [
    { name: 'Usha', relation: 'Mother' },
    { name: 'Mohan', relation: 'Father' },
  ]
  // Each row gives the list, its entries at the start, what is entered, what others have stored
  // meanwhile, and what is sent. The key of an entry is added to the list's name, so '' replaces
  // the whole list and '.1.rollNo' reaches into its second member. In the removal, [a, b] became
  // [a, b, c] here and [b] elsewhere: `c` is added and `a` isn't brought back.
  it.each<[string, string, unknown[], Record<string, unknown>, unknown[], unknown[]]>([
    ['a leaving', 'studentList', [a, b], { '.1.rollNo': '2' }, [a, left], [a, { ...left, rollNo: '2' }]],
    ['a joining', 'studentList', [a, b], { '': [b] }, [a, b, c], [b, c]],
    ['a removal', 'studentList', [a, b], { '': [a, b, c] }, [b], [b, c]],
    ['a choice', 'feeTemplate', ['X'], { '': ['X', 'Y'] }, ['Z'], ['Y', 'Z']],
    [
      'a change to an entry without an id',
      'contact',
      [usha, mohan],
      { '.1.occu': 'Farmer' },
      [{ ...mohan, mobileNo: '9' }, usha],
      [usha, { ...mohan, occu: 'Farmer', mobileNo: '9' }],
    ],
  ])('keeps in a list what others did meanwhile: %s', (_, list, stored, entered, now, sent) => {
    const draft = formOf(list === 'contact' ? StudentSchema : AbtClass, { [list]: stored }, [list])
    // This must come before the stored list changes. The first entry in a field notes what was
    // stored then, and without that starting point nobody could tell one person's change from
    // another's.
    for (const [path, value] of Object.entries(entered)) draft.enter(list + path, value)
    draft.stored.value = { [list]: now }
    expect(ready(draft, true).sent).toMatchObject({ set: { [list]: sent } })
  })

  // The last column is a part of the message. Where it is empty any text will do, and the row
  // checks only that a problem is told at that field.
  it.each<[string, string, unknown, unknown, unknown, string]>([
    ['a text', 'classDescription', 'A', 'Mine', 'Theirs', 'Theirs'],
    ['an emptied text', 'classDescription', 'A', '', 'Theirs', 'Theirs'],
    ['a member’s number', 'studentList', [a], [{ ...a, rollNo: '2' }], [{ ...a, rollNo: '3' }], ''],
    ['a member who has been taken out', 'studentList', [a, b], [a, { ...b, rollNo: '2' }], [a], ''],
  ])('tells once that others have changed the same: %s', (_, field, stored, mine, now, said) => {
    const draft = formOf(AbtClass, { _id: '5-A', [field]: stored }, [field])
    draft.enter(field, mine)
    draft.stored.value = { _id: '5-A', [field]: now }
    expect(ready(draft, true).problems).toMatchObject([{ path: field, text: expect.stringContaining(said) }])
    // Being told changes nothing in the form: what was entered still stands, also where it is an
    // emptied text.
    expect(draft.at(field).value ?? '').toEqual(mine)
    // The same call again, with nothing entered in between, has no problem: whoever sends a second
    // time has seen the message.
    expect(ready(draft, true).problems).toBeUndefined()
  })

  // All three share the `_id` "c1" though the name differs, so an equal id alone must not make two
  // entries the same person.
  const old = { _id: 'c1', name: 'Usha', mobileNo: '1' }
  const mailed = { ...old, mailID: 'usha@home.example' }
  const leena = { ...old, name: 'Leena' }
  const chosen = { _id: 'A', studentID: 'B' }
  it.each<[string, string, object, object, object, string]>([
    ['typed over another', 'contact', old, leena, mailed, 'Usha, 1, usha@home.example'],
    ['in whose place another was typed', 'contact', old, mailed, leena, 'Leena, 1'],
    ['chosen over another', 'studentList', a!, chosen, { ...a, bstop: 'Lake' }, 'A, Lake'],
  ])('gives nothing that was said of one person to another: who was %s', (_, list, was, mine, theirs, told) => {
    const draft = formOf(list === 'contact' ? StudentSchema : AbtClass, { _id: 'S1', [list]: [was] }, [list])
    draft.enter(list, [mine])
    draft.stored.value = { _id: 'S1', [list]: [theirs] }
    expect(ready(draft, true).problems?.[0]?.text).toContain(`“${told}”`)
    // The second call sends the entry exactly as it was entered. The strict comparison would catch
    // a mail address or a bus stop carried over from the other person.
    expect(ready(draft, true).sent).toEqual({ set: { [list]: [mine] } })
  })

  it('has what two people say of one go together, and bothers neither', () => {
    const [phoneNo, mobileNo] = ['9848022332', '9848022333']
    const draft = formOf(StudentSchema, { _id: 'S1', contact: [old] }, ['contact'])
    draft.enter('contact.0.phoneNo', phoneNo)
    draft.stored.value = { _id: 'S1', contact: [{ ...old, mobileNo }] }
    expect(ready(draft, true).sent).toEqual({ set: { contact: [{ ...old, phoneNo, mobileNo }] } })
  })

  // Slides have no id, and here both picture and content differ from what was stored at first. The
  // one sent must hold all three changes in a single slide.
  it('changes a slide whose picture and text others have changed meanwhile, and adds no second one', () => {
    const colours = { titleColor: '#ffffff', contentColor: '#ffffff' }
    const slide = (image: string, title: string, content: string) => ({
      image,
      caption: { ...colours, title, content },
    })
    const holding = (...slides: object[]) => ({ carousel: { slides } })
    const draft = formOf(SklWebSchema, holding(slide('/a.png', 'Art', 'We paint')), ['carousel'])
    draft.enter('carousel.slides.0.caption.title', 'Craft')
    draft.stored.value = holding(slide('/b.png', 'Art', 'We carve'))
    expect(ready(draft, true).sent).toEqual({ set: holding(slide('/b.png', 'Craft', 'We carve')) })
  })

  it('keeps what is entered while it is being saved', () => {
    const draft = formOf(AbtClass, {}, ['section', 'year'])
    draft.enter('section', 'A')
    // `enter` puts a new object in place instead of changing the old one, so this still holds only
    // the section after the year is entered.
    const sent = draft.entered.value
    draft.enter('year', '2026')
    draft.saved(sent, sent)
    expect(draft.entered.value).toEqual({ year: '2026' })
  })

  it('counts as saved what was sent, also when the form shows the stored record by then', () => {
    const draft = formOf(AbtClass, {}, ['section', 'year'])
    const first = new Entered()
    draft.entry = first
    draft.enter('section', 'A')
    draft.entry = new Entered()
    draft.enter('year', '2026')
    // The third argument names the entries that were sent. Without it the ones now shown would be
    // settled, and the section would stay behind in `first` as if unsaved.
    draft.saved({ section: 'A' }, { section: 'A' }, first)
    expect([first.values.value, draft.entered.value]).toEqual([{}, { year: '2026' }])
  })
})

/**
 * `reason` is asked for only while `open` is true, and `school` is left to the stamp.
 */
const Note = record({
  title: required(text()),
  open: required(yesNo()),
  reason: required(text('', { when: { open: true } })),
  tags: list(text()),
  school: required(text('', { input: 'hidden' })),
})

describe('a new record', () => {
  it('is sent whole: stamped, and with a no where nothing was ticked', () => {
    const draft = formOf(Note, { tags: ['a'] })
    draft.enter('title', ' Trip ')
    const stamp = ({ title }: Record<string, unknown>) => ({ school: `GRN-${title}` })
    const { problems } = ready(draft, false, stamp)
    // `open` is required but untouched, which counts as a no; so `reason` isn't missing either.
    expect(problems).toBeUndefined()
    draft.enter('open', true)
    expect(ready(draft, false, stamp).problems?.map(problem => problem.text)).toEqual(['Reason is missing'])
    draft.enter('reason', 'Sun')
    expect(ready(draft, false, stamp).sent).toEqual({
      title: 'Trip',
      open: true,
      reason: 'Sun',
      tags: ['a'],
      school: 'GRN-Trip',
    })
  })
})

// A single size stays a single value if it is still offered; from several, those still offered are
// kept. With none left the field reads as undefined.
it.each<[string, unknown, unknown]>([
  ['blazer', '28', undefined],
  ['skirt', '28', '28'],
  ['skirt', ['28', '36'], ['28']],
])('when a shirt becomes a %s, of the size %j there stays %j', (piece, size, left) => {
  const sizes: Record<string, string[]> = { shirt: ['28', '36'], skirt: ['28'], blazer: ['M'] }
  const schema = record({ piece: text(), size: text() })
  const draft = formOf(schema, {})
  // The choices have to be a function of the record here, since a draft goes over only such
  // choices again after an entry.
  draft.shown = shownFields(schema.entries, undefined, { size: { choices: ({ piece }) => sizes[String(piece)] } })
  draft.enter('piece', 'shirt')
  draft.enter('size', size)
  draft.enter('piece', piece)
  expect(draft.values.size).toEqual(left)
})

it('what the calendar says in a form stays as its writer saw it, until it is sent', () => {
  // Only the date is faked, so real timers go on running.
  vi.useFakeTimers({ toFake: ['Date'] })
  const schema = record({ text: text(), kind: text('', { input: 'select', choices: ['Homework'] }) })
  const draft = formOf(schema, {})
  draft.shown = shownFields(schema.entries)
  // Who has only chosen what it is to be, and comes back on the next day, has yet to begin.
  vi.setSystemTime(new Date('2026-12-01T16:00'))
  // `kind` has choices, so it doesn't count as written, and the day is set anew by the next entry:
  // 1 December gives way to the 2nd when the text is entered.
  draft.enter('kind', 'Homework')
  vi.setSystemTime(new Date('2026-12-02T21:00'))
  draft.enter('text', 'Bring a leaf tomorrow')
  vi.setSystemTime(new Date('2026-12-03T07:00'))
  expect(draft.day).toBe('2026-12-02')
  // All that was entered counts as sent, so nothing written is left and the day follows the
  // calendar again.
  draft.saved(draft.entered.peek(), {})
  expect(draft.day).toBe('2026-12-03')
  vi.useRealTimers()
})
