/*
 * Three browser journeys that follow a record from the person who enters it to the pages that show
 * it: a class's attendance, an employee's day and a kind of leave. Where two people take part,
 * both pages stay open side by side, and the teacher's is not reloaded, so what the office does
 * has to arrive there by itself. Much of the checking lies in the waiting: a text or row that does
 * not come ends in a timeout. The steps of a journey use what the earlier ones stored, so their
 * order matters.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { sampleYear } from '../server/sample/year.ts'
import { press, tab } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

/**
 * Gives the texts of the first matching row in column order, header cells included. It does not
 * wait: with no such row the answer is an empty list, so the row must be there already or the
 * caller has to poll.
 */
const cellsOf = (page: Page, name: string | RegExp) =>
  page.getByRole('row', { name }).first().locator('th, td').allInnerTexts()

test('the office records a class, and its card and the reports agree', async () => {
  const office = await visit('attendance', desk, '/admAttendence')
  // A locator looks again at each use, so this one also finds the card as it is after the
  // recording.
  const card = office.getByRole('article', { name: /^5 A/ }).first()
  await card.getByRole('img', { name: 'Not taken' }).waitFor()

  await tab(office, 'Attendance')
  // Pressed with nothing chosen, to see that the form asks for the class type before it goes on.
  await press(office, 'Record Attendance')
  await office.getByText('Class Type needs to be entered').waitFor()
  await office.getByLabel('Subject').selectOption('First Half')
  await office.getByLabel('Class Type').selectOption('Online')
  // An option is chosen by its exact text and not by a pattern, so the full text is read first.
  const fiveA = await office.getByRole('option', { name: /^5 A/ }).first().innerText()
  // Without the exact match, “Class” would also find the field “Class Type”.
  await office.getByLabel('Class', { exact: true }).selectOption(fiveA)
  await press(office, 'Record Attendance')
  await office.getByRole('checkbox', { name: 'Present: Ishaan Krishnan' }).uncheck()
  // Counted before the sheet is submitted, because the report has to show this number. Other boxes
  // may be unchecked too, so it is not taken to be 1.
  const absent = await office.getByRole('checkbox', { name: /^Present/, checked: false }).count()
  await press(office, 'Submit')
  await office.getByText('Success').waitFor()
  await tab(office, 'Details')
  await card.getByText('First Half').waitFor()
  await tab(office, 'Dash')
  await office.locator('#myChart4:not(.skeleton)').waitFor()

  await office.goto(`${school.address}/repAdminAbsReport`)
  // Waiting until the dialog has gone keeps the next step from reading while the form is still
  // open.
  async function run(option: string) {
    await press(office, 'Classwise Attendance Report')
    await office.getByLabel('Date From').fill(today())
    await office.getByLabel(option).check()
    await press(office, 'Get Report')
    await office.getByRole('dialog').waitFor({ state: 'detached' })
  }
  await run('Date wise Attendance Details(detailed)')
  // The second cell is skipped. If one box was unchecked, the others must read “Class 5 A”, “1”,
  // “First Half” and “Online”.
  const [name, , count, subject, type] = await cellsOf(office, /Ishaan Krishnan/)
  expect([name, count, subject, type]).toEqual(['Class 5 A', String(absent), 'First Half', 'Online'])
  await run('Class-Student wise Attendance')
  await office
    .getByRole('row', { name: /Ishaan Krishnan/ })
    .getByTitle('Absent', { exact: true })
    .waitFor()

  await office.goto(`${school.address}/managestdleave`)
  const request = office.getByRole('article', { name: /Ishaan Krishnan/ })
  await request.getByRole('button', { name: 'Approve' }).click()
  await office.getByPlaceholder('send a note').fill('Enjoy it')
  await office.keyboard.press('Enter')
  await request.waitFor({ state: 'detached' })
})

test('an employee registers by position; the attendance taker approves and records the day', async () => {
  const [teacher, office] = await Promise.all([visit('teacher', phone), visit('attendance', desk, '/staffAttendance')])
  // The browser gives a page its position only with this permission, so it comes before the
  // registration.
  await teacher.context().grantPermissions(['geolocation'])
  await teacher.context().setGeolocation({ latitude: 18.5304, longitude: 73.8567 })
  await teacher.getByRole('link', { name: 'Swipe Attendance' }).click()
  await press(teacher, 'Register Attendance')
  await teacher.getByLabel('Work from Home').check()
  await press(teacher, 'Yes, register attendance!')
  // The position is shown to two decimals: 18.5304 becomes 18.53, and 73.8567 becomes 73.86.
  await teacher.getByText('18.53,73.86').waitFor()

  await office
    .getByRole('row', { name: /Asha Sundaram.*WFH 1.11/ })
    .getByRole('button', { name: 'Approve' })
    .click()
  // The teacher's row for today. It is read twice: it says Yes after the approval and No after the
  // office's correction.
  const recorded = teacher.getByRole('region', { name: 'Recorded days' }).getByRole('row', { name: today() })
  await recorded.filter({ hasText: /Yes\s*WFH/ }).waitFor()

  await press(office, 'Click to take Attendance')
  await press(office, 'Record Attendance')
  await press(office, 'Submit')
  await office.getByRole('dialog').waitFor({ state: 'detached' })
  // The day is recorded a second time. The first went through without a reason; changing a mark
  // now asks for one, and Submit is refused until it is filled in.
  await press(office, 'Click to take Attendance')
  await press(office, 'Record Attendance')
  await office.getByRole('checkbox', { name: 'Present: Asha Sundaram' }).uncheck()
  await press(office, 'Submit')
  await office.getByText('Need to Enter the reason').waitFor()
  await office.getByLabel('Reason for modification').fill('She fell ill')
  await press(office, 'Submit')
  await recorded.filter({ hasText: /No\s*WFH/ }).waitFor()

  await tab(office, 'Report')
  await press(office, 'Run Attendance Report')
  await office.getByLabel('Date From').fill(today())
  await press(office, 'Get Report')
  // The end of the pattern matters: without it a row with 12 after the name would pass as well.
  await office.getByRole('row', { name: /Asha Sundaram 1$/ }).waitFor()
})

test('leave is defined, loaded, asked for, approved and given back', async () => {
  const [teacher, office] = await Promise.all([visit('teacher', desk), visit('leaves', phone, '/manageleave')])
  await press(office, 'Add')
  // Typed in small letters, the code is looked for as FEST from here on.
  await office.getByLabel('Code for type of leave').fill('fest')
  await office.getByLabel('Description').fill('Festivals')
  await office.getByLabel('Enter the number of leaves').fill('4')
  await office.getByLabel('Auto Include').check()
  await press(office, 'Insert')
  await office.getByText('Updated.').waitFor()
  await press(office, 'Close')
  await press(office, 'Load to all employee')
  await office.getByRole('combobox', { name: 'Select Year' }).selectOption(sampleYear().year)
  await press(office, 'OK')

  await teacher.getByRole('link', { name: 'Apply Leave Manage Leave' }).click()
  // Polled, because the teacher's page follows the office's work with some delay. The last cell is
  // the one that moves: 0, then 1.5 after the approval, then 0 again.
  const taken = () => cellsOf(teacher, /FEST/)
  await expect.poll(taken).toEqual(['FEST-Festivals', '4', '0', '0'])
  await press(teacher, 'Leave Request')
  const day = addDays(today(), 40)
  await teacher.getByLabel('Please select type of leave').selectOption('FEST(Festivals)')
  await teacher.getByLabel('Year Applicable for').selectOption(sampleYear().year)
  await teacher.getByLabel('Leave Start Date').fill(day)
  await teacher.getByLabel('Leave End Date').fill(addDays(day, 1))
  // The dates span two days but 1.5 is entered, and it is this figure that must be counted as
  // taken.
  await teacher.getByLabel('Effective Days').fill('1.5')
  await teacher.getByLabel('Enter the reason').fill('Harvest at home')
  await press(teacher, 'Leave Request')
  await teacher.getByText('Applied Successfully.').waitFor()
  await press(teacher, 'Close')

  await office.goto(`${school.address}/viewleavesapplications`)
  const asked = office.getByRole('article').filter({ hasText: 'Harvest at home' })
  await asked.getByRole('button', { name: 'Approve' }).click()
  await press(office, 'Yes, approve it!')
  await asked.waitFor({ state: 'detached' })
  await expect.poll(taken).toEqual(['FEST-Festivals', '4', '0', '1.5'])

  await office.goto(`${school.address}/repleavesapplications`)
  await press(office, 'Run Report')
  await office.getByLabel('Date From').fill(day)
  await office.getByLabel('Approved').check()
  await press(office, 'Get Report')
  await office.getByText('Report from').waitFor()
  // The wait for the download starts before the press, or a quick download could be missed.
  const [file] = await Promise.all([office.waitForEvent('download'), press(office, 'Download Data')])
  // A dot does not match a line break, so all of this must stand in one line of the file.
  expect(readFileSync(await file.path(), 'utf8')).toMatch(/Asha Sundaram.*FEST.*1\.5.*Harvest at home.*approved/)

  await teacher.getByRole('article', { name: 'FEST' }).getByRole('button', { name: 'Cancel' }).click()
  await press(teacher, 'Yes, delete it!')
  await expect.poll(taken).toEqual(['FEST-Festivals', '4', '0', '0'])
})
