/*
 * Puts two people on the same record: one is in the middle of a form in the browser, the other
 * changes something over a connection of their own. The form must then neither lose what was
 * entered nor overwrite the other change unseen. It takes the change in, asks once more, or stops
 * saving and leaves the text to be copied. The tests share one school, and a student who is
 * removed stays removed, so each test picks its people from the list as it stands at that moment.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { collections } from '../contract/collections.ts'
import { addDays, formatDay, today } from '../contract/days.ts'
import type { ClassResults } from '../contract/results/records.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { button, press, sees, tab, write } from './hands.ts'
import { desk, journey, open, phone, slowLine } from './school.ts'

/** The office changes something while somebody is in the middle of entering. */

const { school, visit } = journey()

/**
 * The id of the class contains the school year, and also begins the ids of its homework.
 */
const fiveA = `GRN-${sampleYear().year}-5-A`

/**
 * Makes one change as principal and hands back the result. The connection is closed before the
 * error is looked at, so a refused call doesn't leave it open.
 */
async function inOffice(method: string, ...args: unknown[]) {
  const office = await connectTo(school, 'principal')
  const { error, result } = await office.call(method, ...args)
  office.close()
  expect(error).toBeUndefined()
  return result
}

type Line = { _id: string; studentName: string; teacherName?: string; checked: boolean }
const sheetOf = async (method: string, ...args: unknown[]) =>
  ((await inOffice(method, 'GRN', ...args)) as { aList: Line[] }).aList
/**
 * The members of the class today, with their marks for one lesson. The lesson matters: once a
 * sheet has been recorded for it, that sheet keeps those who left.
 */
const roll = (lesson = 'Second Half') => sheetOf('absCheck', fiveA, today(), lesson, 'None')
const remove = ({ _id }: Line) => inOffice('stdRemoveGroup', { idSelected: _id, groupsName: fiveA })
const present = (page: Page, name: string) => page.getByRole('checkbox', { name: `Present: ${name}` })

async function inClass(tile: RegExp, viewport = desk) {
  const teacher = await visit('teacher', viewport)
  await teacher.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  await teacher.getByRole('link', { name: tile }).click()
  return teacher
}

test('a class’s sheet takes in a changed roll and a colleague’s marks, and keeps the own ones', async () => {
  // Takes three who are marked present, so that each absence found at the end was caused by this
  // test.
  const [own, colleagues, leaver] = (await roll()).filter(line => line.checked) as [Line, Line, Line]
  const teacher = await inClass(/Take Attendance/, phone)
  await press(teacher, 'Take Attendance')
  await teacher.getByLabel('Subject').selectOption('Second Half')
  await press(teacher, 'Record Attendance')
  await present(teacher, own.studentName).uncheck()

  // The page has already drawn its sheet with the leaver on it. The first Submit therefore stores
  // nothing: it reports the change and drops that row.
  await remove(leaver)
  await press(teacher, 'Submit')
  await sees(teacher, 'The list has changed meanwhile')
  expect(await present(teacher, leaver.studentName).count()).toBe(0)

  const rest = { checkedN: false, checkedN1: '98.2', checkedN2: true }
  // The colleague records the same lesson with one other student absent. Only the mark differs
  // from line to line; the remaining fields are the same for all.
  const marks = (await roll()).map(({ _id }) => ({ _id, checked: _id !== colleagues._id, ...rest }))
  await inOffice('absRecord', 'GRN', fiveA, today(), marks, 'Second Half', 'None')
  await press(teacher, 'Submit')
  await sees(teacher, 'has been recorded meanwhile')
  // The second Submit was answered with the colleague's record, and only this third one stores.
  // Both absences have to be in the result, the own one from the page and the other from the
  // colleague.
  await press(teacher, 'Submit')
  await sees(teacher, 'Success')
  expect((await roll()).filter(line => !line.checked).map(line => line._id)).toEqual([own._id, colleagues._id])
})

test('the staff’s sheet takes in a registration, and asks for the reason when a colleague was first', async () => {
  const office = await visit('attendance', desk, '/staffAttendance')
  await press(office, 'Click to take Attendance')
  await press(office, 'Record Attendance')
  await present(office, 'Asha Sundaram').uncheck()

  const trainee = (await sheetOf('absCheckE', today())).find(line => line.teacherName === 'Meenakshi Rao')!
  // The registration happens after the page has drawn its sheet, so the type “Training” can only
  // come from taking the change in.
  await inOffice('staffAttendReg', trainee._id, new Date(), [18.53, 73.85], 'Training')
  await press(office, 'Submit')
  await sees(office, 'The list has changed meanwhile')
  expect(await office.getByLabel('Type: Meenakshi Rao').inputValue()).toBe('Training')

  const marks = (await sheetOf('absCheckE', today())).map(({ _id }) => ({ _id, checked: true, attendType: 'OnSite' }))
  // The colleague records everybody as present, Asha Sundaram included. To submit now means
  // changing a recorded sheet, which takes a reason.
  await inOffice('absRecordE', 'GRN', today(), marks, '', '')
  await press(office, 'Submit')
  await office.getByLabel('Reason for modification').fill('She fell ill')
  await press(office, 'Submit')
  await sees(office, 'Success')
  // The match also fixes the length of the list, so she has to be the only one absent.
  expect((await sheetOf('absCheckE', today())).filter(line => !line.checked)).toMatchObject([
    { teacherName: 'Asha Sundaram' },
  ])
})

test('who was taken out of all students stays out when a third leaves the class', async () => {
  const [one, two, leaver, stayer] = (await roll()) as [Line, Line, Line, Line]
  const teacher = await visit('teacher', desk)
  await press(teacher, 'Write Message')
  await teacher.getByRole('button', { name: 'Class 5 A' }).first().click()
  await teacher.getByLabel('Message for').selectOption('Student')
  await teacher.getByLabel('Select All Students').check()
  // The bracket after the name belongs to the pattern, so that a longer name with the same
  // beginning isn't counted.
  const chosen = ({ studentName }: Line) => button(teacher, new RegExp(`^Remove ${studentName}\\(`))
  for (const line of [one, two]) await chosen(line).click()
  await remove(leaver)
  await chosen(leaver).waitFor({ state: 'detached' })
  // When the leaver disappears, the choice must not be filled up again from the whole class: the
  // two who were taken out stay out, and the one who stayed is still chosen.
  expect(await Promise.all([one, two, stayer].map(line => chosen(line).count()))).toEqual([0, 0, 1])
})

test('the diary lists a student who has left on the days before', async () => {
  // Chosen from the sheet of yesterday, because the student has to be found again on that day
  // after leaving today.
  const leaver = (await sheetOf('absCheck', fiveA, addDays(today(), -1), 'None', 'None')).findLast(
    line => line.checked,
  )!
  const teacher = await inClass(/^Diary/)
  await tab(teacher, 'GK Score')
  const score = teacher.getByLabel(`Score: ${leaver.studentName}`)
  await remove(leaver)
  await score.waitFor({ state: 'detached' })
  await press(teacher, 'Previous Day')
  await score.waitFor()
})

test('a class’s form that hasn’t heard of a leaving doesn’t undo it', async () => {
  // A sheet that was taken keeps whoever has a mark on it.
  const members = () => roll('First Half')
  const [leaver, other] = (await members()).slice(-2) as [Line, Line]
  const office = await visit('principal')
  const line = await slowLine(office)
  await office.goto(`${school.address}/clsHome/${fiveA}`)
  await office.locator('[data-screen=clsHome]').waitFor()
  await open(office, '/class1')
  // The buttons of a student include one that begins with “Remove”; the pattern leaves that one
  // out and opens the entry for editing.
  await press(office, new RegExp(`^(?!Remove).*${other.studentName}`))
  await office.getByLabel('Student RollNo').fill('77')

  // The line is held so that the page can't hear of the leaving before it saves. The busy mark
  // shows that the save is under way, and only then is the line released.
  line.hold()
  await remove(leaver)
  await press(office, 'Save')
  await office.locator('form [aria-busy=true]').waitFor()
  line.release()
  // The first save still counted the leaver among the members and is refused as a whole. The
  // second goes out with the new roll, and the 77 that was typed must have lasted until then.
  await sees(office, 'nothing was saved')
  await press(office, 'Save')
  await sees(office, 'Update done')
  await office.getByRole('link', { name: 'Back to the list' }).click()
  await office.getByRole('row', { name: new RegExp(`77 .*${other.studentName}`) }).waitFor()
  expect((await members()).map(line => line._id)).not.toContain(leaver._id)
})

test('marks that a teacher corrects at home stay when the page at school is saved', async () => {
  const atSchool = await inClass(/^Group\/Class Menu/)
  await open(atSchool, '/inputResults')
  await atSchool.getByRole('link', { name: 'Open UT2 - English Spelling' }).click()
  const _id = new URL(atSchool.url()).pathname.split('/').at(-1)!
  await atSchool.getByRole('link', { name: 'Edit' }).click()
  const mark = (student: string) => atSchool.getByRole('row', { name: student }).locator('[data-column="4"]')
  // The cell is chosen before the other teacher's first correction and typed into after it, so the
  // change arrives in the middle of an entry.
  await mark('Kabir Anand').click()

  const atHome = await connectTo(school, 'teacher')
  await atHome.subscribe('intResListOne', 'GRN', fiveA, _id)
  // Sends the whole list of marks back with one row changed, starting from the copy that the
  // subscription keeps. The subscription above must therefore be in place first.
  async function correct(student: string, mark: number) {
    const { stdMarks } = atHome.documents.get(`${collections.ClassResults} ${_id}`) as unknown as ClassResults
    const corrected = stdMarks.map(row => (row.stdName === student ? { ...row, mark } : row))
    const change = { set: { stdMarks: corrected } }
    expect(await atHome.write(collections.ClassResults, { update: _id, change })).toEqual({})
  }
  await correct('Ishaan Krishnan', 11)
  await atSchool.keyboard.type('7')
  await atSchool.keyboard.press('Enter')
  await press(atSchool, 'Save')
  await sees(atSchool.getByRole('dialog'), 'This is what changes')
  // This correction comes while the dialog already shows what would change, so what was agreed to
  // there is out of date and Store is refused. Saving again shows the changes anew, and all three
  // marks end up in the record.
  await correct('Zoya Sheikh', 12)
  await press(atSchool.getByRole('dialog'), 'Store')
  await sees(atSchool, 'so nothing was saved')
  await press(atSchool, 'Save')
  await press(atSchool.getByRole('dialog'), 'Store')
  atHome.close()
  for (const line of [/Kabir Anand 7.00/, /Ishaan Krishnan 11.00/, /Zoya Sheikh 12.00/])
    await atSchool.getByRole('row', { name: line }).waitFor()
})

test('an answer that came from another device is shown before the form on this one replaces it', async () => {
  const [parentId, studentId] = [`${fiveA}-homework-5`, 'GRN-S1001']
  const page = await visit(
    'parent',
    phone,
    `/clsHomeWorkStdDisp?class=${fiveA}&student=${studentId}&record=${parentId}`,
  )
  await press(page, 'Click here')
  const text = page.locator('form [contenteditable=true]').first()
  await text.fill('From the tablet')
  const other = await connectTo(school, 'parent')
  const answered = await other.call('insStdHomeWork', { parentId, studentId, ansDesc: '<p>With a photo</p>' })
  expect(answered).not.toHaveProperty('error')
  other.close()

  // Waiting for this makes sure that the other answer has reached the page. The field still holds
  // the own text.
  await sees(page, 'Answer can be edited')
  expect(await text.textContent()).toBe('From the tablet')
  // The first Insert only shows the answer it would replace. It takes a second one to store the
  // text from the tablet.
  await press(page, 'Insert')
  await sees(page, 'has been changed by somebody else: “With a photo”')
  await press(page, 'Insert')
  await sees(page, 'Success')
})

test('an answer that is being written stays when its last day changes, and can be copied once that is over', async () => {
  const page = await visit('student', phone, `/clsHomeWorkStdDisp?class=${fiveA}&record=${fiveA}-homework-5`)
  // Moves the last day to so many days from today: 3 keeps the homework open, -1 puts the end on
  // yesterday. The first day stays three days back in both cases.
  const submitBy = (days: number) =>
    inOffice('chgdtclshomeworkid', `${fiveA}-homework-5`, addDays(today(), -3), addDays(today(), days))
  await press(page, 'Click here')
  const text = page.locator('form [contenteditable=true]').first()
  await text.fill('A half and a third')
  await submitBy(3)
  await sees(page, formatDay(addDays(today(), 3)))
  await expect.poll(() => text.textContent()).toBe('A half and a third')
  // While answers are taken, a new last day must neither empty the field nor remove the button.
  expect(await button(page, 'Insert').count()).toBe(1)
  await submitBy(-1)
  await sees(page, 'Answers are no longer taken. What you entered is not saved.')
  expect(await text.textContent()).toBe('A half and a third')
  // Once the day is over the text stays to be copied, but there is nothing left to send it with.
  // Discard then removes the field.
  expect(await button(page, 'Insert').count()).toBe(0)
  await press(page, 'Discard')
  await text.waitFor({ state: 'detached' })
  await sees(page, 'You have not answered.')
})

test('what a parent is answering to a survey can be copied when the school ends it', async () => {
  const page = await visit('parent', phone, '/campaignlaunch/GRN-campaign-term')
  await page
    .getByRole('button', { name: /^Respond as/ })
    .first()
    .click()
  // The question that takes a written answer is reached after six steps.
  for (let question = 1; question <= 6; question++) await press(page, 'Next')
  await write(page, 'Your answer', 'Shorter letters')
  await inOffice('campLaunch', 'GRN-campaign-term', 'complete')
  await sees(page, 'What you entered is not saved')
  // The answer must now stand in a paragraph of the page, where it can be selected and copied.
  await page.locator('p', { hasText: 'Shorter letters' }).waitFor()
})

test('what somebody is typing stays to be copied when a colleague is quicker to pass its record on', async () => {
  const nurse = await visit('nurse', desk, '/infirmmain')
  await nurse.getByRole('button', { name: 'Edit' }).first().click()
  const given = nurse.getByLabel('Medicine Given')
  await given.fill('Paracetamol 250 mg')
  const colleague = await connectTo(school, 'nurse')
  // The address of the page says which record the nurse has open, so the colleague passes on that
  // very one.
  expect(await colleague.call('infirmSentByNurse', new URL(nurse.url()).searchParams.get('record'))).not.toHaveProperty(
    'error',
  )
  colleague.close()
  await sees(nurse, 'What you entered is not saved')
  expect(await given.textContent()).toBe('Paracetamol 250 mg')
  // The text is kept but can't be saved any more, so the button has to go; Discard closes what is
  // left.
  expect(await button(nurse, 'Update').count()).toBe(0)
  await press(nurse, 'Discard')
  await given.waitFor({ state: 'detached' })

  const principal = await visit('principal', desk, '/approveMsg')
  await press(principal.getByRole('article', { name: 'Visit to the observatory' }), 'Edit')
  const letter = principal.getByRole('dialog')
  await letter.getByLabel('Subject').fill('Trip on Friday')
  const approver = await connectTo(school, 'principal')
  // The message is approved while its subject is being changed in the dialog. The dialog has to
  // say so and keep the new subject.
  expect(await approver.call('addMessages', 'GRN-waiting-1', new Date())).not.toHaveProperty('error')
  approver.close()
  await sees(letter, 'Somebody else has approved')
  expect(await letter.getByLabel('Subject').inputValue()).toBe('Trip on Friday')
})
