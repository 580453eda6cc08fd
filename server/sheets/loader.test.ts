/*
 * Loads sheets by calling the service as principal or teacher, and checks the outcome it reports
 * against what the store or `returnData` then holds. The cases cover bad rows among good ones,
 * whole sheets that are refused, the undoing of a refused row, and lists that are older than what
 * others have changed since. One sample school serves them all, so changes stay in place from test
 * to test.
 */
import { describe, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addDays, dayOf, today } from '../../contract/days.ts'
import { Subjects } from '../../contract/setup/kinds.ts'
import { sheetOf } from '../../contract/sheets/sheets.ts'
import { sampleSchool } from '../testing.ts'
import { loaderFor } from './loader.ts'
import * as masterSheets from './masterSheets.ts'

const { store, as, classNamed } = sampleSchool()
const subjects = { schl: 'GRN', dtype: '6' }

describe('the loader', () => {
  test('names bad rows, keeps the good ones and duplicates nothing', async () => {
    const principal = await as('principal')
    // Rows 1 and 6 are loaded, 2 and 4 refused, and 5 is passed over because it has no action. The
    // empty row 3 is reported nowhere but still counts, so “oral” is refused as row 4.
    const data = [
      ['I', ' lat ', 'Latin', '', 'sub'],
      ['I', '', 'Nameless'],
      ['', '', ''],
      ['I', 'GRK', 'Greek', '', 'oral'],
      ['', 'HEB', 'Hebrew'],
      ['I', 'PAL', 'Pali'],
    ]
    const before = store.count(Subjects)
    for (const _ of ['first', 'again'])
      expect(await principal.call('load', { ...subjects, data })).toMatchObject({
        loaded: 2,
        passed: 1,
        refused: [
          { row: 2, text: 'Assessment ID is missing.' },
          { row: 4, text: 'Assessment Type: “oral” is none of sub, test, oth.' },
        ],
      })
    expect(store.count(Subjects)).toBe(before + 2)
    // The code finds the subject that was entered as “ lat ”. The row ends before the type, which
    // stays “sub”.
    await principal.call('load', { ...subjects, data: [['I', 'LAT', 'Old Latin']] })
    expect((await principal.call('returnData', subjects)).alist).toContainEqual([
      '',
      'LAT',
      'Old Latin',
      '',
      'sub',
      '',
      '',
      '',
    ])
  })

  // Each object inherits a `constructor`, so this name would be found by a careless look into a
  // plain object, though no such sheet exists.
  test.each([
    ['teacher', '6', [['I', 'X', 'X']], 'not authorised'],
    ['principal', 'constructor', [['I']], 'can’t be loaded'],
    ['principal', '6', [['', '']], 'is empty'],
    ['principal', '6', [['', 'X', 'X']], 'Please choose one for each row'],
  ])('refuses %s a sheet %s of %j', async (person, dtype, data, text) => {
    await expect((await as(person)).call('load', { schl: 'GRN', dtype, data })).rejects.toThrow(text)
  })

  test('takes back all that a refused row wrote, and nothing else', async () => {
    const put = (code: string) => store.put(Subjects, { schoolID: 'MINI', code })
    const fail = () => {
      put('GONE')
      // What a failed attempt has put off until afterwards must be dropped with its writes: if
      // this ran, it would throw.
      store.afterwards(() => expect.unreachable())
      throw new Error('no')
    }
    await store.change(() => {
      put('KEPT')
      // The error is caught inside the change, which therefore goes through and keeps what was
      // written before the attempt.
      expect(() => store.attempt(fail)).toThrow('no')
    })
    expect(store.find(Subjects, { code: { $in: ['KEPT', 'GONE'] } }).map(each => each.code)).toEqual(['KEPT'])
  })

  test('refuses by its number the row for which the roll of a class can’t be written, and writes the others', async () => {
    const { _id: cls } = classNamed('5')
    const [first, second, third] = presentIn(store.need(Classes, cls))
    // The rows are loaded in one change of the class, yet the refusal has to name row 2 alone.
    // That row brings a day one later than the child's day of joining.
    const data = [
      ['U', first!.studentID!, '', '71'],
      ['U', second!.studentID!, '', '72', '', addDays(second!.doj!, 1)],
      ['U', third!.studentID!, '', '73'],
    ]
    const outcome = await (await as('teacher')).call('load', { schl: 'GRN', dtype: '23', cls, data })
    expect(outcome).toMatchObject({
      loaded: 2,
      passed: 0,
      refused: [
        { row: 2, text: `This would change fees that ${second!.studentName} owes already. Please ask the office.` },
      ],
    })
    const rolls = presentIn(store.need(Classes, cls)).map(each => each.rollNo)
    // The refused row leaves no trace: its roll number is the old one, not 72.
    expect(rolls.slice(0, 3)).toEqual(['71', second!.rollNo, '73'])
  })

  test('changes of a row that was brought only what its sender did, and nothing that others have done since', async () => {
    const { _id: cls } = classNamed('5')
    const [office, teacher] = [await as('principal'), await as('teacher')]
    const roll = { schl: 'GRN', dtype: '23', cls }
    const lines = async () => (await office.call('returnData', roll)).alist
    const was = (await lines()).slice(0, 4)
    const [, gone, number, both] = was.map(cells => cells[1] as string)
    // After the office has taken its copy, the teacher removes the second child and renumbers the
    // third and fourth.
    await teacher.call('removeStd', `GRN-${gone}`, gone!, cls, 'remove', 'GRN')
    await teacher.call('load', {
      ...roll,
      data: [
        ['U', number!, '', '82'],
        ['U', both!, '', '83'],
      ],
    })

    const [rollNo, pickDrop] = [3, 8]
    // The empty first row keeps the others level with `was`. The sender changes the roll number in
    // rows 2 and 4, and in row 3 only a cell that the teacher hasn't touched.
    const data = [[], was[1]!.with(rollNo, '91'), was[2]!.with(pickDrop, 'Walks'), was[3]!.with(rollNo, '93')]
    expect(await office.call('load', { ...roll, data, was })).toMatchObject({
      loaded: 2,
      refused: [{ row: 4, text: expect.stringContaining('Somebody else has changed Roll No') }],
    })
    const [, second, third, fourth] = await lines()
    // The removed child is held again, with the new roll number and today's date in the sixth
    // cell.
    expect(second!.slice(3, 6)).toEqual(['91', was[1]![4], today()])
    // The third keeps the teacher's 82 beside the office's “Walks”, since the office didn't change
    // that number. In the fourth both changed the same cell, so 93 is refused and 83 stays.
    expect([third![rollNo], third![pickDrop], fourth![rollNo]]).toEqual(['82', 'Walks', '83'])
  })

  test('brings nobody back whom an old list still names, unless it says since when', async () => {
    const { _id: cls } = classNamed('4')
    const { studentID, _id, doj } = presentIn(store.need(Classes, cls))[0]!
    const office = await as('principal')
    await office.call('removeStd', _id!, studentID!, cls, 'remove', 'GRN')
    const load = (day: string) =>
      office.call('load', { schl: 'GRN', dtype: '23', cls, data: [['U', studentID!, '', '7', day]] })
    // Here no `was` is sent, so nothing tells an old list from a wish to bring the child back. The
    // refusals come first because the load after them makes the child a member again.
    for (const day of ['', dayOf(doj!)])
      expect(await load(day)).toMatchObject({ refused: [{ text: expect.stringContaining('later day of joining') }] })
    expect(await load(today())).toMatchObject({ loaded: 1 })
  })

  test('stops the start when a kind is claimed twice', () => {
    // The same module given twice claims its kinds twice, and this is noticed while the loader is
    // built, before any call.
    expect(() => loaderFor([masterSheets, masterSheets])).toThrow('claimed twice')
  })

  // Cells travel by their place in the row, so a column added or taken away shifts those behind it
  // for whoever sends the old order.
  test.each([
    ['0', 20],
    ['1', 43],
    ['2', 17],
    ['9', 20],
    ['13', 8],
    ['18', 7],
    ['62', 18],
    ['Results', 14],
    ['Events', 11],
  ])('sheet %s has %i columns', (key, count) => expect(Object.keys(sheetOf(key)!.columns)).toHaveLength(count))
})
