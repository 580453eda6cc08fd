/*
 * Plays teacher, parent and principal around one class: the daily diary, awards with their points,
 * reviews and badges. Most tests open a teacher's page through `inClass` and the family's through
 * `aboutIshaan`, then write on one and wait for the result on the other. Several of them deal with
 * text that is typed but not yet submitted, and move the browser's clock or leave the page to see
 * that it is kept with its day.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, momentOn, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { approve, press, sees, tab, updateApplication } from './hands.ts'
import { desk, journey, open, pasteRows, phone } from './school.ts'

const { school, visit } = journey()

/**
 * Waits for the outcome before pressing OK, so the message is known to have come and no longer
 * covers the page for the next step.
 */
async function confirm(page: Page, button: string, outcome: string) {
  await press(page, button)
  await page.getByText(outcome).waitFor()
  await press(page, 'OK')
}

/**
 * Goes by the class's own card, so the page that is returned has the class in its address; one
 * test reads it from there.
 */
async function inClass(tile: RegExp) {
  const teacher = await visit('teacher', desk)
  await teacher.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  await teacher.getByRole('link', { name: tile }).click()
  return teacher
}

/**
 * The child is chosen first, because the tiles that follow belong to the selected child. Tiles are
 * clicked in the order given, each on the page that the one before it opened.
 */
async function aboutIshaan(...tiles: string[]) {
  const parent = await visit('parent', phone)
  await parent.getByRole('tab', { name: 'Ishaan Krishnan' }).click()
  for (const name of tiles) await parent.getByRole('link', { name }).first().click()
  return parent
}

test('teacher and family fill a day of the diary, and each sees what the other wrote', async () => {
  const [teacher, parent] = await Promise.all([inClass(/^Diary/), aboutIshaan('Student Diary')])
  // Nothing is entered for tomorrow, and nobody is absent.
  for (const page of [teacher, parent]) await press(page, 'Next Day')
  // The empty day is the starting point: the buttons below are called Enter, and not Edit, only
  // while nothing is stored.
  await parent.getByText('No details present').waitFor()

  await tab(teacher, 'Teacher')
  // This choice stays unsubmitted until much further down. In between, the family saves several
  // times and the teacher changes tab, day and screen size, and none of that may lose it.
  await teacher.getByLabel('Punctuality: Ishaan Krishnan').selectOption('Came late')
  await press(parent, 'Enter Parent Entry')
  await parent.getByLabel('Did not do').check()
  await parent.getByLabel('Please state reason').fill('The power was off.')
  await press(parent, 'Insert')
  await parent.getByText('Reason: The power was off.').waitFor()
  await press(parent, 'Edit Parent Entry')
  // The form may get its stored text a moment after it opens, and `inputValue` doesn't wait for
  // one, so the value is polled.
  await expect.poll(() => parent.getByLabel('Please state reason').inputValue()).toBe('The power was off.')
  await press(parent, 'Close')
  await press(parent, 'Enter Student Entry')
  await parent.getByLabel('Happy').check()
  await press(parent, 'Insert')
  await press(parent, 'Edit Student Entry')
  // Inserting a cleared entry takes it away: the button is called Enter again afterwards. The
  // second entry is then made from nothing.
  await press(parent, 'Clear My Day at School')
  await press(parent, 'Insert')
  await press(parent, 'Enter Student Entry')
  await parent.getByLabel('Sad').check()
  await press(parent, 'Insert')
  await parent.getByRole('button', { name: 'Edit Student Entry' }).waitFor()

  // Neither another tab nor the family's saving takes the teacher's choice away.
  await tab(teacher, 'Student/parent')
  await teacher.getByRole('button', { name: 'Ishaan Krishnan, student: entered' }).waitFor()
  await press(teacher, 'Next Day')
  // The unsubmitted choice belongs to the day before, so on the next day the page names the tab
  // where it waits.
  await sees(teacher, /^Not submitted yet: Teacher \(/)
  await press(teacher, 'Previous Day')
  await tab(teacher, 'Teacher')
  // The day stays the chosen one, however the device is turned.
  await teacher.setViewportSize(phone)
  await teacher.setViewportSize(desk)
  await press(teacher, 'Submit')
  // Only now does the family see the remark, as it was merely a draft on the teacher's page
  // before.
  await parent.getByText('Came Late').waitFor()

  await tab(teacher, 'Subject')
  await teacher.getByRole('combobox', { name: 'Subject' }).selectOption('English')
  await press(teacher, 'Insert data')
  await teacher.getByLabel('Remarks: Ishaan Krishnan').fill('Read beautifully.')
  await press(teacher, 'Submit')
  await parent.getByText('Read beautifully.').waitFor()
  await teacher.getByRole('button', { name: 'English' }).waitFor()
  await tab(teacher, 'GK Score')
  await teacher.getByLabel('Score: Ishaan Krishnan').fill('9.5')
  await press(teacher, 'Submit')
  await parent.getByRole('row', { name: 'Score 9.5' }).waitFor()
  // Removing the score has to empty the parent's open page as well, not just the teacher's.
  await press(teacher, 'Remove Entries')
  await confirm(teacher, 'Yes, delete it!', 'The entries have been removed.')
  await parent.getByText('No test score for').waitFor()

  await teacher.getByRole('button', { name: 'Group Menu' }).click()
  await teacher.getByRole('link', { name: 'Diary Reports' }).click()
  await teacher.getByLabel('Type Of Report').selectOption('Class Detail')
  await press(teacher, 'Create Report')
  await teacher.getByRole('heading', { name: 'Work Completion' }).waitFor()
})

test('what a parent wrote in the evening is found in the morning, when the page is at another day', async () => {
  const parent = await aboutIshaan('Student Diary')
  // A page with unsent text may ask before it is left; accepting lets the reload go on.
  parent.on('dialog', dialog => dialog.accept())
  // The name of the button depends on whether the day has an entry already, so both are accepted.
  await press(parent, /(Enter|Edit) Parent Entry/)
  await parent.getByLabel('Did not do').check()
  const reason = parent.getByLabel('Please state reason')
  await reason.fill('He was at the dentist.')
  // What is typed goes to the device every two seconds.
  await parent.waitForTimeout(3000)
  // Only the browser's clock is moved. After the reload the page opens at the new day, while the
  // draft still belongs to the old one, which is why the page has to point back to it.
  await parent.clock.setFixedTime(momentOn(addDays(today(), 1), '07:10'))
  await parent.reload()
  await sees(parent, /^Not submitted yet: Parent Entry/)
  await press(parent, 'Go there')
  await expect.poll(() => reason.inputValue()).toBe('He was at the dentist.')
  await press(parent, 'Insert')
  await parent.getByText(/^Not submitted yet/).waitFor({ state: 'detached' })
})

test('a page on which a teacher has begun to write is at the same day in the morning', async () => {
  const page = await inClass(/^Diary/)
  await tab(page, 'Teacher')
  // Read once, before the clock is touched. `wakeOn` counts from here, so `wakeOn(2)` is two days
  // after the start and one day after `wakeOn(1)`.
  const begun = today()
  const wakeOn = async (days: number) => {
    await page.clock.setFixedTime(momentOn(addDays(begun, days), '08:20'))
    // Stands for the teacher coming back to the window, since a changed clock alone tells the page
    // nothing.
    await page.evaluate(() => dispatchEvent(new Event('focus')))
  }
  await wakeOn(1)
  // With nothing written, the page moves on to the new day. Once the comment is typed, the next
  // waking must leave it where it is.
  await sees(page, addDays(begun, 1))
  await page.getByLabel('Comment: Zoya Sheikh').fill('Sang alone.')
  await wakeOn(2)
  // That something does not happen can't be waited for, so the page gets a second in which it
  // could wrongly change its day.
  await page.waitForTimeout(1000)
  await sees(page, addDays(begun, 1))
  expect(await page.getByLabel('Comment: Zoya Sheikh').inputValue()).toBe('Sang alone.')
})

test('a remark about a child that was fetched meanwhile is stored with the others', async () => {
  const page = await inClass(/^Diary/)
  await tab(page, 'Teacher')
  const remark = page.getByLabel('Comment: Ishaan Krishnan')
  await remark.fill('Felt sick at eleven.')
  const office = await connectTo(school, 'principal')
  // The class is taken from the teacher's address, so the office marks a child absent in the very
  // class that is open.
  const cls = new URL(page.url()).searchParams.get('class')!
  const mark = { _id: 'GRN-S1001', checked: false, checkedN: false, checkedN1: '', checkedN2: false }
  expect((await office.call('absRecord', 'GRN', cls, today(), [mark], 'None', 'None')).error).toBeUndefined()
  // Leaving and coming back builds the tab anew, now with the child shown as absent. The remark
  // typed before must be submitted all the same.
  await page.goBack()
  await page.getByRole('link', { name: /^Diary/ }).click()
  await tab(page, 'Teacher')
  await sees(page, /Ishaan Krishnan \(absent\)/)
  await press(page, 'Submit')
  await sees(page, 'Updated the data')
  await remark.waitFor({ state: 'detached' })
  // The subscription resolves once everything has been sent, so the records searched below are
  // complete. Searching their JSON text spares the test from knowing in which field the remark is
  // kept.
  await office.subscribe('classdiary', today(), cls, 'GRN')
  expect(JSON.stringify([...office.documents.values()])).toContain('Felt sick at eleven.')
  office.close()
})

test('a badge reaches the family with its release, and its points go with it or with a reset', async () => {
  const [teacher, parent] = await Promise.all([
    inClass(/^Appreciate/),
    aboutIshaan('More options', 'Achievements Awards'),
  ])
  const pill = parent.getByText(/^For Ishaan Krishnan/).locator('.badge')
  // Points are compared with this number rather than a fixed one, since the child has some
  // already. If it is 40, the release makes it 60 and the deletion 40 again.
  const before = Number(await pill.textContent())

  await press(teacher, 'Add')
  // Pressed once with nothing filled in, to see that an award without a student is turned down and
  // the form stays open for the real entry.
  await press(teacher, 'Insert')
  await sees(teacher, /Student.* missing/)
  await teacher.getByRole('combobox', { name: 'Student', exact: true }).selectOption('GRN-S1001')
  await teacher.getByLabel('Short description/Title').fill('Kind to all')
  await teacher.getByLabel('Type').selectOption('Appreciation')
  await teacher.getByLabel('Star of the Month').check()
  await press(teacher, 'Insert')
  await teacher.getByText('Record has been posted').waitFor()
  await press(teacher, 'Close')

  const card = teacher.getByRole('article', { name: 'Kind to all' })
  await card.getByRole('button', { name: 'Show' }).click()
  await confirm(teacher, 'Yes, do it!', 'Record has been sent.')
  // The family's page was open all along, so the release alone must bring the award there.
  await parent.getByRole('article', { name: 'Kind to all' }).getByText('Points: 20').waitFor()
  await expect.poll(() => pill.textContent()).toBe(String(before + 20))
  await card.getByRole('button', { name: 'Delete' }).click()
  await confirm(teacher, 'Yes, delete it!', 'Record has been deleted.')
  await expect.poll(() => pill.textContent()).toBe(String(before))

  const principal = await visit('principal', desk, '/resetpoint')
  await principal.getByRole('radio', { name: 'Student', exact: true }).check()
  await principal.getByLabel('All Student in School').check()
  await press(principal, 'Submit')
  // After the reset the badge leaves the page instead of showing a nought; Take Back brings it
  // back with the same number.
  await pill.waitFor({ state: 'detached' })
  await press(principal, 'Take Back')
  await confirm(principal, 'Yes, do it!', 'The points are back.')
  await expect.poll(() => pill.textContent()).toBe(String(before))
})

test('an internal review is in the teacher’s summary, and can’t be released', async () => {
  const teacher = await inClass(/^Write Reviews/)
  await press(teacher, 'Add')
  await teacher.getByRole('combobox', { name: 'Student', exact: true }).selectOption('GRN-S1001')
  await teacher.getByLabel('Subject ID').selectOption('MAT')
  await teacher.getByRole('textbox', { name: 'Review Notes' }).fill('Seems tired lately.')
  // This choice makes the review internal, so pressing Show below gives an explanation instead of
  // a release, while the summary for staff still contains it.
  await teacher.getByLabel('Sharing of Review').selectOption('1')
  await press(teacher, 'Insert')
  await teacher.getByText('Record has been posted').waitFor()
  await press(teacher, 'Close')

  const ishaan = teacher.getByRole('region', { name: 'Ishaan Krishnan' })
  await ishaan.getByRole('button', { name: 'Show' }).first().click()
  await teacher.getByText('Internal consumption only').waitFor()
  await ishaan.getByRole('button', { name: 'Summary(Class)' }).click()
  await teacher.getByText('Seems tired lately.').waitFor()
})

test('a badge from a sheet, though it has no picture, reaches the staff by a message', async () => {
  const principal = await visit('principal', desk, '/inputdata/8')
  // The fifth field is left empty on purpose. The code is typed in small letters and is offered as
  // THANKS further down, and the 7 comes back in the staff report.
  await pasteRows(principal, 'I|thanks|Note|A word of thanks||7|Teacher')
  await updateApplication(principal)
  await principal.getByText('1 row was loaded').first().waitFor()

  await open(principal, '/createmsg')
  await principal.getByLabel('Message for').selectOption('Admin2')
  await principal.getByLabel('Select All Employee/Teachers').check()
  await principal.getByLabel('Kind').selectOption('Badge')
  await principal.getByLabel('Subject').fill('Thank you all')
  await principal.getByRole('combobox', { name: 'Badge' }).selectOption('THANKS')
  await press(principal, 'Send')
  await principal.getByText('Message has been posted').waitFor()

  await open(principal, '/approveMsg')
  const waiting = principal.getByRole('article', { name: 'Thank you all' })
  // The badge counts only after approval: the message has to leave the waiting list before the
  // report is opened.
  await approve(waiting, 'Super')
  await waiting.waitFor({ state: 'detached' })
  await open(principal, '/badgereport')
  await press(principal, 'Staff Report')
  await principal.getByRole('row', { name: /Ramesh Yadav 7 / }).waitFor()
})

test('an award without a title is called an award in the family’s list', async () => {
  const teacher = await inClass(/^Appreciate/)
  await press(teacher, 'Add')
  // No title is filled in, so both the teacher's card and the family's list have to fall back on
  // the word Award.
  await teacher.getByRole('combobox', { name: 'Student', exact: true }).selectOption('GRN-S1001')
  await teacher.getByLabel('Type').selectOption('Reco')
  await press(teacher, 'Insert')
  await teacher.getByText('Record has been posted').waitFor()
  await press(teacher, 'Close')
  await teacher
    .getByRole('article', { name: /^Award, Ishaan/ })
    .getByRole('button', { name: 'Show' })
    .click()
  await confirm(teacher, 'Yes, do it!', 'Record has been sent.')

  const parent = await visit('parent', phone, '/stdAchievements?student=GRN-S1001')
  await parent.getByRole('link', { name: /^Award Created on/ }).waitFor()
})
