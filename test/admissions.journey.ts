/*
 * Plays the admission of a pupil from both sides, with the family on a phone and the office mostly
 * at a desk, and checks the pages and the letters that result. The helper apply files an
 * application for Mira Rao, while take, enter and save carry out the later steps, each waiting for
 * its result before it returns. Pages of both sides stay open together, so a wait on one often
 * shows that a change made on the other arrived without a reload. The remaining tests cover
 * leaving the form, rejecting, applying to a second school, and closing admissions.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { fill, press } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

/** Presses, confirms, and reads what is said. */
async function take(page: Page, button: string, confirm: string, said: string, reason?: string) {
  // The result is found by the name of its dialog, so a refusal under another title fails at this
  // step. A reason has to be filled in before confirming, while the first dialog is still open.
  await press(page, button)
  if (reason) await page.getByRole('dialog').getByRole('textbox').fill(reason)
  await press(page.getByRole('dialog'), confirm)
  await press(page.getByRole('dialog', { name: said }), 'OK')
}

/** Saves a form, and closes it once the application shows this. */
async function enter(page: Page, button: string, values: Record<string, string>, submit: string, shown: string) {
  // The keys of values are the labels of the fields. Fields that are not named keep what they
  // hold, so a later call can change the date of an interview and leave its teacher alone.
  await press(page, button)
  await fill(page.getByRole('dialog'), values)
  await save(page, submit, shown)
}

/**
 * Stands apart from enter for forms that are filled in several steps or with a file before they
 * are saved.
 */
async function save(page: Page, submit: string, shown: string) {
  const dialog = page.getByRole('dialog')
  await press(dialog, submit)
  // The text must appear in a card of the page. Seeing it there shows that the saved record has
  // come back, not only that the form was sent.
  await page.locator('.card-box').getByText(shown).first().waitFor()
  // The dialog is closed only when nothing in it is busy any more, so that closing cannot cut into
  // the saving.
  await dialog.locator('[aria-busy]').waitFor({ state: 'detached' })
  await press(dialog, 'Close')
}

/**
 * Serves both as the login of the family, together with the password given in apply, and as the
 * mailbox that the tests read.
 */
const mail = 'rao@home.example'

/**
 * Begins on the page of a school and ends on the saved application. The form is first submitted
 * with nothing but the agreement, to see that the missing fields are named, and then filled in.
 */
async function apply(page: Page) {
  await page.getByRole('link', { name: 'Apply Now!' }).click()
  await page.getByText('Please Agree to the terms').waitFor()
  await page.getByLabel('I/We Agree').check()
  await press(page, 'Submit')
  await page.getByText(/Looks like there is a problem ! .*Application for Class.* missing/).waitFor()
  await fill(page, { 'Contact Email': mail, Password: 'blue door', 'Contact Number': '9000000001' })
  await fill(page, { 'Student First Name': 'Mira', 'Student Last Name': 'Rao', 'Date Of Birth': '2020-03-04' })
  await page.getByLabel('Number of Members in family').fill('Five of us')
  await page.getByLabel('Application for Class').selectOption('1')
  await page.getByRole('radio', { name: 'Female' }).check()
  // Each of the three questions has its own radio called "No", so the group has to be picked
  // first.
  for (const name of ['enrolled in any School', 'double promotion', 'Any sibling'])
    await page.getByRole('group', { name }).getByRole('radio', { name: 'No' }).check()
  await press(page, 'Submit')
  await press(page.getByRole('dialog', { name: 'Please keep a note of this' }), 'OK')
  // The date typed as 2020-03-04 comes back as 04-Mar-20, which proves that the saved application
  // is shown and not the form.
  await page.getByText('04-Mar-20').waitFor()
  await page.getByText('Five of us').waitFor()
}

test('a family applies on a phone, comes back, and is led through every stage by the office', async () => {
  // The school is written in small letters here and in capitals below, and both have to lead to
  // the same one.
  await apply(await visit(undefined, phone, '/applyadmission/grn'))

  // The family returns in a fresh visit, so only the mail and the password lead to the
  // application. The time zone differs on purpose from that of the school, to test the hour of the
  // interview further down.
  const family = await visit(undefined, phone, '/applyadmission/GRN', 'America/New_York')
  await press(family, 'Check my Application!')
  // A wrong password gets the same answer as a mail without applications.
  await fill(family, { Email: mail, Password: 'red door' })
  await press(family, 'Get My Application')
  await family.getByText('We do not have any Applications').waitFor()
  await fill(family, { Password: 'blue door' })
  await family.keyboard.press('Enter')
  await family.getByRole('link', { name: 'Open', exact: true }).click()
  await enter(family, 'Edit Parent/Guardian Details', { "Father's Name": 'Anil Rao' }, 'Save', 'Anil Rao')
  await take(family, 'Make it final and submit', 'Yes, Submit Application!', 'Application Submitted!')
  // A name given as text matches a part of the label, so this also covers "Edit Parent/Guardian
  // Details", which was there before submitting.
  expect(await family.getByRole('button', { name: 'Edit' }).count()).toBe(0)

  const office = await visit('admissions', desk, '/AdmissionReport')
  await office.getByRole('row', { name: 'Mira Rao' }).getByRole('link').click()
  await take(office, 'Select Application', 'Yes, Select Application!', 'Application Selected!')
  const interview = { 'Interview Date': '2031-02-03T15:30', 'Select Teacher': 'Mrs Iyer' }
  // The later entry wins over the spread one, so the teacher stays and the date becomes yesterday
  // at 15:30. Such a date can be saved, but the mail for it is held back.
  const slip = { ...interview, 'Interview Date': `${addDays(today(), -1)}T15:30` }
  await enter(office, 'Schedule and Assign Interview', slip, 'Insert', 'Mrs Iyer')
  await press(office, 'Send Email for Interview')
  // This dialog refuses instead of asking, so take, which expects a question and then a result,
  // does not fit here.
  await press(office.getByRole('dialog').filter({ hasText: / is over\. Please correct the date/ }), 'OK')
  await enter(office, 'Change Interview Date', interview, 'Insert', 'Feb 3, 2031')
  await take(office, 'Send Email for Interview', 'Yes, send.', 'Mail Sent!')
  // The family page has stayed open since it submitted. It must show 3:30 PM as the office typed
  // it, although its browser is set to New York.
  await family.getByText('Feb 3, 2031 3:30 PM').first().waitFor()
  // A locator is looked up anew at each use, so this one serves before the change, after it, and
  // after the second mail.
  const old = office.getByText('The family has the old mail')
  expect(await old.count()).toBe(0)
  // The mail that went out says February 3 and the record now says February 4. The notice has to
  // stay until the mail is sent again.
  await enter(office, 'Change Interview Date', { 'Interview Date': '2031-02-04T15:30' }, 'Insert', 'Feb 4, 2031')
  await old.waitFor()
  await take(office, 'Send Email for Interview', 'Yes, send.', 'Mail Sent!')
  await old.waitFor({ state: 'detached' })

  await press(family, 'Load Documents')
  // The file is made in memory, so the test needs none on disk.
  const file = { name: 'birth.txt', mimeType: 'text/plain', buffer: Buffer.from('Born') }
  await family.locator('dialog input[type=file]').first().setInputFiles(file)
  await save(family, 'Insert', 'birth.txt')
  await office.getByRole('link', { name: 'Save birth.txt' }).waitFor()

  await take(office, 'Begin Interview', 'Yes, begin interview!', 'Success!')
  await press(office, 'Update Interview Details')
  await office.getByRole('textbox', { name: 'Internal notes' }).fill('A little shy')
  await office.getByRole('textbox', { name: 'If Selected' }).fill('Pay at the desk')
  // This fee is ten times the 25000 that is entered after the selection, which tests that it can
  // still be corrected then.
  await fill(office, { 'Net Admission fee': '250000', 'Due date': '2031-03-01' })
  await save(office, 'Insert', '01-Mar-31')
  await take(office, 'Select Student', 'Yes, Select Student!', 'Student Selected!')
  // The slip is seen too late, and can still be put right.
  await enter(office, 'Update Interview Details', { 'Net Admission fee': '25000' }, 'Insert', '25,000')
  await take(office, 'Send Email Confirmation and Payment demand', 'Yes, send.', 'Mail Sent!')
  await enter(family, 'Enter Payment details', { 'Date, Bank': 'Cheque 42' }, 'Insert/Update', 'Cheque 42')

  await press(office, 'Update Documents Verification Details')
  await office.getByRole('textbox', { name: 'verification notes' }).fill('All seen')
  await fill(office, { 'Receipt number': 'R-7' })
  await save(office, 'Insert', 'R-7')
  await take(office, 'Documents and Payments Verified Successfully', 'Yes, Verify Payments!', 'Payment Accepted!')
  await take(office, 'Select Student and send note to parent', 'Yes, Admit Student!', 'Admission Successful!')
  await press(office, 'Add other Comm Note')
  await office.getByRole('textbox', { name: 'Mail body' }).fill('Term begins in June')
  await save(office, 'Insert', 'Term begins in June')
  await take(office, 'Send other Comm note to parent', 'Yes, send it!', 'Mail Sent!')

  // Only the path is taken over, and the visit is a new one, so the page must open from its
  // address alone.
  const saved = await visit(undefined, phone, new URL(family.url()).pathname)
  await saved.getByText('Admission Successfully Complete').waitFor()
  await saved.getByText('Transport Details').waitFor()
  // count does not wait, so the two texts above have to be there first. Otherwise a page still
  // loading would pass. The texts are notes that the office wrote for itself.
  expect(await saved.getByText(/A little shy|All seen/).count()).toBe(0)
  // sentTo lists the newest letter first. Reversed, the letters follow the stages, with two for
  // the interview because its date was changed.
  const letters = school.sentTo(mail).reverse()
  expect(letters.map(({ subject }) => subject!.split(' ')[0])).toEqual([
    'Admission',
    'Interview',
    'Interview',
    'Selected',
    'Welcome',
    'Communication',
  ])
  // The first of the two interview letters keeps the old date, as a later change does not touch
  // what was sent.
  expect(letters[1]!.body).toContain('on 2031-02-03 3:30 pm. Meet Mrs Iyer')
})

test('whoever leaves the form is asked, and the next visitor finds nothing of it', async () => {
  const page = await visit(undefined, phone, '/applyadmission/GRN')
  await page.getByRole('link', { name: 'Apply Now!' }).click()
  await fill(page, { Password: 'blue door', 'Student First Name': 'Mira' })
  // Going back is tried twice: the first time the visitor stays and the name must still be there,
  // the second time the form is given up.
  await page.goBack()
  await press(page, 'Keep editing')
  expect(await page.getByLabel('Student First Name').inputValue()).toBe('Mira')
  await page.goBack()
  await press(page, 'Discard')
  await page.getByRole('link', { name: 'Apply Now!' }).click()
  expect(await page.getByLabel('Student First Name').inputValue()).toBe('')
})

test('a phone may drop the form: all but the password is there again', async () => {
  const page = await visit(undefined, phone, '/admitEnter?s=GRN')
  await fill(page, { Password: 'blue door', 'Student First Name': 'Mira' })
  // The last that a phone tells a page.
  await page.evaluate(() => {
    // The browser's own hidden can't be assigned, so a property on the document covers it. It has
    // to be in place before the event, for listeners that read it.
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  // The reload clears the memory of the page, so what is found afterwards was stored when the page
  // was hidden.
  await page.reload()
  await page.getByText('not yet saved').waitFor()
  expect(await page.getByLabel('Student First Name').inputValue()).toBe('Mira')
  expect(await page.getByLabel('Password').inputValue()).toBe('')
})

test('the office rejects from the data table, schedules from the report, and both agree', async () => {
  const page = await visit('admissions', desk, '/AdmissionExcel')
  await press(page, 'Run Report')
  await press(page, 'OK')
  await page.getByLabel('Filter Student First Name').fill('Vedant')
  // The wait begins before the button is pressed and is awaited afterwards, because a quick
  // download could otherwise be over before anybody listens.
  const download = page.waitForEvent('download')
  await press(page, 'Download')
  // The dot does not cross a line break, so status and name have to stand in the same row of the
  // file.
  expect(readFileSync(await (await download).path(), 'utf8')).toMatch(/Submitted.*Vedant/)
  await page.getByRole('cell', { name: 'Vedant' }).click()
  await take(page, 'Reject Application', 'OK', 'Application Rejected!', 'No seat')
  // An array is compared with its length, so exactly one letter may have gone to this address.
  expect(school.sentTo('saxena@applicant.example')).toMatchObject([{ subject: 'Admission application - rejected' }])

  await page.goto(`${school.address}/AdmissionReport`)
  // The report is loaded anew and has to count the rejection made in the data table.
  await page.getByRole('row', { name: 'Applications Rejected 2' }).waitFor()
  await page.getByRole('tab', { name: 'Interview to be Scheduled' }).click()
  await press(page, 'Schedule Interview for Atharv Mishra')
  await fill(page, { 'Interview Date': '2031-02-03T09:00' })
  await press(page, 'Insert')
  await page.getByText('Updated').waitFor()
  await press(page, 'Close')
  await page.getByRole('tab', { name: 'Interview Scheduled' }).click()
  await page.getByRole('row', { name: /Atharv Mishra.*Feb 3, 2031/ }).waitFor()
})

test('who belongs to another school applies to the one of the address, and stays signed in', async () => {
  const page = await visit('own', phone, '/applyadmission/GRN')
  await page.getByRole('heading', { name: 'Admissions at Green Valley' }).waitFor()
  await apply(page)
  // The stored records are read by a separate client, since the page itself does not tell which
  // school an application was saved under.
  const office = await connectTo(school, 'admissions')
  await office.subscribe('admissionStuentRecord', 'GRN')
  const applied = [...office.documents.values()].filter(each => each.studentFirstName === 'Mira')
  expect(applied.map(each => each.schoolId)).toContain('GRN')
  office.close()

  await page.goto(`${school.address}/b/MINI`)
  await page.getByRole('heading', { name: 'Little Steps' }).first().waitFor()
  // Signing in there would end what is going on elsewhere, so it asks.
  await page.goto(`${school.address}/sign-in/MINI`)
  // Cancelling leads to the home of the school with the session kept. Only the second try signs
  // out and reaches the login form.
  await press(page.getByRole('dialog', { name: 'Sign out' }), 'Cancel')
  await page.locator('[data-screen=schlHome]').waitFor()
  await page.goto(`${school.address}/sign-in/MINI`)
  await press(page.getByRole('dialog', { name: 'Sign out' }), 'Sign out')
  await page.getByLabel('Username or email').waitFor()
})

test('a family withdraws, and the office closes admissions, but for those who have applied', async () => {
  const late = await visit(undefined, phone, '/applyadmission/GRN')
  await late.getByText('Applications have to be submitted by').waitFor()
  // This application is filed while admissions are open and its page is left open, to see later
  // what closing does to it.
  await apply(late)
  await late.getByRole('button', { name: 'Make it final and submit' }).waitFor()
  const family = await visit(undefined, phone, '/applyadmission/GRN')
  await press(family, 'Check my Application!')
  await fill(family, { Email: 'banerjee@applicant.example', Password: 'orbilane' })
  await press(family, 'Get My Application')
  await family.getByRole('link', { name: 'View GRN' }).click()
  await take(family, 'Withdraw Application', 'OK', 'Application Withdrawn!', 'We move')
  await family.getByText('Application has been Withdrawn').waitFor()

  const office = await visit('admissions', phone, '/admissionoption')
  await office.getByText('visitors can apply today for: 1, 2').waitFor()
  await fill(office, { 'Close Date': addDays(today(), -1) })
  // The notice already speaks of closed admissions before Update is pressed, so it follows the
  // field and not the saved date.
  await office.getByText('visitors read today that admissions are closed: the last day was').waitFor()
  await press(office, 'Update')
  await office.getByText('Updated.').waitFor()
  // The open page learns of the closing without a reload and loses its button to submit.
  await late.getByText('and admissions have closed').waitFor()
  expect(await late.getByRole('button', { name: 'Make it final and submit' }).count()).toBe(0)
  await family.goto(`${school.address}/admitEnter?s=GRN`)
  await family.getByText('Admissions are closed').waitFor()
  // The newest letter comes first, so the last one is the oldest, the receipt of an application.
  const receipt = school.sentTo(mail).at(-1)!
  // The first link in the receipt must still lead to the login, although new applications are
  // refused by now.
  await family.goto(/href="([^"]+)/.exec(receipt.body)![1]!)
  await fill(family, { Email: mail, Password: 'blue door' })
  await press(family, 'Get My Application')
  await family.getByRole('link', { name: 'Open', exact: true }).first().waitFor()
})
