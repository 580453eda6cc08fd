/*
 * Follows an attendance sheet from the teacher who submits it to those who read the result: the
 * family, the driver and the diary of the class. Most tests open a class with openClass, then a
 * sheet with openSheet, and watch a second page that stays open meanwhile. Others hold back or
 * kill the school, or move the clock, to see what happens to a sheet on its way. The rest deal
 * with leave, which is asked for by a parent, approved by the teacher and then preset on the
 * sheet. Two tests also call the school directly through connectTo.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, dateOf, formatDay, momentOn, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { press, read, sees, told } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

/**
 * Must come before openSheet, whose link is on the page of the class. The wait for the address
 * makes sure that it has been reached.
 */
async function openClass(teacher: Page) {
  await teacher.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  await teacher.waitForURL('**/clsHome/*')
}

/** Opens the sheet of today for one of the choices under "Subject". */
async function openSheet(teacher: Page, subject: string) {
  // A link and a button carry the same name, and only their roles tell them apart. "Record
  // Attendance" merely loads the sheet for the chosen date and subject, and nothing is saved
  // before "Submit".
  await teacher.getByRole('link', { name: 'Take Attendance' }).click()
  await teacher.getByRole('button', { name: 'Take Attendance' }).click()
  await teacher.getByLabel('Subject').selectOption(subject)
  await teacher.getByRole('button', { name: 'Record Attendance' }).click()
}

test('a parent sees at once what the teacher records, and it outlives a power cut', async () => {
  const [teacher, parent] = await Promise.all([visit('teacher', phone), visit('parent', desk)])
  await parent.getByRole('tab', { name: 'Ishaan Krishnan' }).click()
  await parent.getByRole('link', { name: 'Attendance Apply Leave' }).click()
  const absences = parent.getByRole('row', { name: /All Day/ })
  // count does not wait, so one of the two texts has to show first. Otherwise a list still loading
  // would be counted as empty.
  await parent.getByText('Absence Details').or(parent.getByText('No absences')).waitFor()
  // The child may have absences already, so the checks compare with this number and not with fixed
  // ones.
  const before = await absences.count()

  await openClass(teacher)
  await openSheet(teacher, 'All Day')
  const present = teacher.getByRole('checkbox', { name: 'Present: Ishaan Krishnan' })
  const submit = teacher.getByRole('button', { name: 'Submit' })
  // A name is as good as its box, and at the end of the list the titles still show.
  await teacher.getByRole('dialog').getByText('Ishaan Krishnan').click()
  // The child was marked present at first, so the click on the name has taken the mark away.
  expect(await present.isChecked()).toBe(false)
  await teacher.getByRole('checkbox').last().scrollIntoViewIfNeeded()
  const title = teacher.getByRole('dialog').getByRole('columnheader', { name: 'Present' })
  // Positions can be fractions of a pixel, so they are rounded before they are compared.
  const topOf = (what: typeof title) => what.evaluate(each => Math.round(each.getBoundingClientRect().top))
  // After scrolling to the last box, the title must sit exactly at the top of the scrolling area.
  expect(await topOf(title)).toBe(await topOf(teacher.getByRole('dialog').locator('.overflow-y-auto')))
  await submit.click()
  await teacher.getByText('Success').waitFor()
  await expect.poll(() => absences.count()).toBe(before + 1)

  // The power fails while a second sheet is on its way.
  await teacher.getByRole('button', { name: 'Take Attendance' }).click()
  await teacher.getByRole('button', { name: 'Record Attendance' }).click()
  // The warning shows that this is the sheet submitted a moment ago, so ticking the box now
  // corrects the absence instead of adding a record.
  await teacher.getByText('If you submit again, the data will be overwritten').waitFor()
  await present.check()
  // The school stops answering before the sheet is submitted and is killed afterwards, so the
  // teacher's page can't have had an answer when the connection breaks.
  school.pause()
  await submit.click()
  await school.kill()
  await teacher.getByText('goes on by itself').waitFor()
  await parent.getByRole('img', { name: 'No connection' }).waitFor()

  await school.start()
  // Nobody presses "Submit" again. The count falls back to its old value only if the waiting sheet
  // is sent by itself after the restart and reaches the parent's page, which was not reloaded
  // either.
  await expect.poll(() => absences.count()).toBe(before)
})

test('a family reads what holds of its child, however often the teacher has to put the roll right', async () => {
  const [teacher, parent] = await Promise.all([visit('teacher', desk), visit('parent', phone, '/dash1')])
  // The marks differ only in the beginning of their label, so one function finds each box of this
  // child.
  const box = (mark: string) => teacher.getByRole('checkbox', { name: `${mark}: Ishaan Krishnan` })
  const submit = async () => {
    await press(teacher, 'Submit')
    await told(teacher, 'Success')
  }
  await openClass(teacher)
  await openSheet(teacher, 'All Day')
  await box('Present').uncheck()
  // An absence that was notified earlier is no news for the family. The message may come only
  // after this mark is removed and the sheet submitted again.
  await box('Notified Earlier').check()
  await submit()
  await openSheet(teacher, 'All Day')
  await box('Notified Earlier').uncheck()
  // This is checked before the second submit, so it speaks of the sheet that was saved with the
  // mark.
  expect(await parent.getByText(/^Ishaan Krishnan is/).count()).toBe(0)
  await submit()
  await sees(parent, 'Ishaan Krishnan is not at school today')

  await openSheet(teacher, 'English')
  await submit()
  await openSheet(teacher, 'All Day')
  // The record for the whole day is removed while the one for English stays, so the message must
  // now rest on that lesson.
  await press(teacher, 'Wrong date or lesson? Delete this record')
  await press(teacher.getByRole('dialog'), 'Yes, delete it!')
  await read(teacher, 'Deleted!')
  await press(teacher.getByRole('dialog'), 'Close')
  // The row has to be gone from the teacher's list before the family's page is read.
  await teacher.getByRole('cell', { name: 'All Day' }).waitFor({ state: 'detached' })
  // On some days somebody has seen him come.
  await sees(parent, /Ishaan Krishnan (is not at school|was missing from English) today/)

  await openSheet(teacher, 'English')
  await box('Present').check()
  await submit()
  await sees(parent, /Ishaan Krishnan has come to English today/)
  // Exactly one message may remain. The correction replaces the earlier ones and does not stand
  // beside them.
  expect(await parent.getByText(/^Ishaan Krishnan (is|was|has)/).count()).toBe(1)

  await openSheet(teacher, 'All Day')
  await box('Present').uncheck()
  await submit()
  await parent.getByText('Ishaan Krishnan is not at school today').click()
  const absence = parent.getByRole('row', { name: `${formatDay(today())} 5 A` }).filter({ hasText: 'All Day' })
  await absence.waitFor()
  await openSheet(teacher, 'Hindi')
  // Being present in one lesson contradicts an absence for the whole day, so that row has to
  // vanish from the family's list although the sheet for the day was not touched.
  await box('Present').check()
  await submit()
  await absence.waitFor({ state: 'detached' })
})

test('a sheet that comes late is not taken for another date', async () => {
  const teacher = await visit('teacher', desk)
  await openClass(teacher)
  await openSheet(teacher, 'First Half')
  const load = teacher.getByRole('button', { name: 'Record Attendance' })
  const submit = teacher.getByRole('button', { name: 'Submit' })
  await submit.waitFor()
  const date = teacher.getByLabel('Date')
  // A sheet for the first date is already loaded at this point. Changing the date makes it
  // necessary to load again.
  await date.fill(addDays(today(), -2))

  // The answer is held back so that the date can change while it is on its way. If today is the
  // 10th, the sheet asked for is that of the 8th, and the field says the 9th when it arrives.
  school.pause()
  await load.click()
  await date.fill(addDays(today(), -1))
  school.resume()
  await teacher.locator('[aria-busy=true]').waitFor({ state: 'detached' })
  // The late sheet has to be dropped. With a button to submit, the marks of one day could be saved
  // under another.
  expect(await submit.count()).toBe(0)
  // Asking again without a change of date brings the sheet that belongs to the field.
  await load.click()
  await submit.waitFor()
})

test('a page that stays open overnight shows the new day, and keeps the marks of the day before for that day', async () => {
  const teacher = await visit('teacher', phone)
  await openClass(teacher)
  await openSheet(teacher, 'Second Half')
  await teacher.getByRole('checkbox', { name: 'Present: Ishaan Krishnan' }).uncheck()
  // Both days are worked out here, in the process of the test, before the clock of the page is
  // moved. The moved clock does not affect them.
  const [day, next] = [today(), addDays(today(), 1)]
  const date = teacher.getByLabel('Attendance Date')
  expect(await date.inputValue()).toBe(day)

  // Only the browser of the teacher is sent to eight o'clock of the next day. The unsubmitted
  // marks must be pointed out and keep their date.
  await teacher.clock.setFixedTime(momentOn(next, '08:00'))
  await teacher.getByText('were never submitted').waitFor()
  expect(await date.inputValue()).toBe(day)
  await teacher.getByRole('button', { name: `Submit for ${formatDay(day)}` }).click()
  await teacher.getByText('Success').waitFor()
  // The new day appears in the field only when a sheet is opened after the old marks have been
  // submitted.
  await teacher.getByRole('button', { name: 'Take Attendance' }).click()
  expect(await date.inputValue()).toBe(next)
})

test('leave that a parent asks for is approved by the class teacher, and notified on the sheet of that day', async () => {
  const [teacher, parent] = await Promise.all([visit('teacher', desk), visit('parent', phone)])
  await parent.getByRole('link', { name: 'Attendance Apply Leave' }).click()
  await parent.getByRole('tab', { name: 'Apply' }).click()
  await parent.getByRole('button', { name: 'Apply Leave' }).click()
  const form = parent.getByRole('dialog', { name: 'Request Leave' })
  // The child gets the reason too.
  await form.getByText('Read by the student, the parents and the school').waitFor()
  await form.getByLabel('Leave Start Date').fill(today())
  await form.getByLabel('Enter the reason').fill('A tooth has to go')
  // It begins with the child's own class.
  await form.getByRole('button', { name: /^Remove 5 A/ }).waitFor()
  await form.getByRole('button', { name: 'Request Leave' }).click()
  await parent.getByText('Applied Successfully.').waitFor()
  await form.getByRole('button', { name: 'Close' }).last().click()
  const request = parent.getByRole('article').filter({ hasText: 'A tooth has to go' })
  await request.getByText('Status: applied').waitFor()
  // Only a start date was entered, so the leave has to end on the same day.
  expect(await request.textContent()).toContain(`From ${formatDay(today())} to ${formatDay(today())}`)

  await openClass(teacher)
  await teacher.getByRole('link', { name: 'Leave Approval' }).click()
  const asked = teacher.getByRole('article').filter({ hasText: 'A tooth has to go' })
  await asked.getByRole('button', { name: 'Approve' }).click()
  await teacher.getByPlaceholder('send a note').fill('Get well soon')
  await teacher.keyboard.press('Enter')
  await asked.waitFor({ state: 'detached' })
  // The parent's page has stayed open and gets the approval and the note without a reload.
  await request.getByText('Acknowledge note: Get well soon').waitFor()
  // Approved leave can't be taken back by the parent, so the button answers with a message.
  await request.getByRole('button', { name: 'Delete' }).click()
  await parent.getByText('Cannot delete approved leave').waitFor()

  await openSheet(teacher, 'First Half')
  const box = (mark: string) => teacher.getByRole('checkbox', { name: `${mark}: Ishaan Krishnan` })
  await box('Present').waitFor()
  // No mark has been touched on this sheet. The approved leave alone takes away "Present" and sets
  // "Notified Earlier".
  expect([await box('Present').isChecked(), await box('Notified Earlier').isChecked()]).toEqual([false, true])
  await parent.goto(`${school.address}/dash1`)
  await parent
    .getByRole('link', { name: /^The leave for Ishaan Krishnan .*approved/ })
    .first()
    .click()
  // The message has to lead to the tab with the requests, not merely to the attendance page.
  await parent.getByRole('tab', { name: 'Apply', selected: true }).waitFor()
})

// Calls the school without a page, so its own checks have to refuse each request, whatever a form
// would have let through.
test('leave that makes no sense is refused, and so is taking back what was approved', async () => {
  const parent = await connectTo(school, 'parent')
  await parent.subscribe('leaveAppsStudent', 'GRN', 'GRN-S1001')
  // The class is taken from a request already in the sample, so the basic request names a real one
  // and each change below spoils a single thing.
  const request = { studentID: 'GRN-S1001', selectClass: [parent.documents.get('wrkflw GRN-S1001-leave-after')!.cls] }
  const day = (offset: number) => dateOf(addDays(today(), offset))
  // Each refusal is an ordinary answer with a text that says why, and its refused is false.
  const refused = (text: RegExp) => ({ error: { text: expect.stringMatching(text), refused: false } })
  const apply = (change: object) => parent.call('leaveStudentApply', { ...request, ...change })
  expect(await apply({ selectClass: [] })).toMatchObject(refused(/at least 1/))
  expect(await apply({ selectClass: ['GRN-2020-1-A'] })).toMatchObject(refused(/classes .* have changed/))
  // The leave would begin in three days and end in two.
  expect(await apply({ leaveStartDate: day(3), leaveEndDate: day(2) })).toMatchObject(refused(/end before it starts/))
  const approved = 'GRN-S1001-leave-before'
  expect(await parent.call('stdLeaveDel', approved, true, '')).toMatchObject(refused(/Cannot delete approved leave/))
  parent.close()
})

test('who comes late is there for the driver and in the diary as soon as the roll is corrected', async () => {
  const office = await connectTo(school, 'attendance')
  await office.subscribe('attendListCls')
  const records = [...office.documents.values()] as {
    _id: string
    class1?: string
    section?: string
    status?: boolean
  }[]
  // The id of the class is found by its properties, so the test does not depend on how the id is
  // written.
  const { _id: classId } = records.find(each => each.class1 === '2' && each.section === 'A' && each.status)!
  // Loads the sheet and sends all its pupils back as present, apart from GRN-S1002, whose mark
  // follows isThere. Calling it twice for the same day therefore corrects the roll.
  const record = async (isThere: boolean) => {
    const { result } = await office.call('absCheck', 'GRN', classId, today(), 'None', 'None')
    const marks = (result as { aList: { _id: string }[] }).aList.map(({ _id }) => ({
      _id,
      checked: _id !== 'GRN-S1002' || isThere,
      checkedN: false,
      checkedN1: '98.2',
      checkedN2: true,
    }))
    // A failed call comes back as an answer with an error and does not throw, so it has to be
    // checked here.
    expect(await office.call('absRecord', 'GRN', classId, today(), marks, 'None', 'None')).not.toHaveProperty('error')
  }
  await record(false)
  const driver = await visit('driver', phone)
  // The clock is installed before the page opens, so that the timers of the page run on it and can
  // be moved on later.
  await driver.clock.install()
  await driver.goto(`${school.address}/clsGPS`)
  await driver.getByRole('tab', { name: 'Details' }).click()
  const mark = (name: string) =>
    driver
      .getByRole('row', { name: /Diya Krishnan/ })
      .getByRole('img', { name })
      .waitFor()
  await mark('Absent')
  const diary = await visit('principal', desk, `/clsDiary?class=${classId}`)
  await diary.getByRole('tab', { name: 'Teacher' }).click()
  const diya = diary.getByLabel('Punctuality: Diya Krishnan')
  // Some pupil's entry has to be there first. Only then does a count of zero mean that this child
  // is left out, and not that the diary is still loading.
  await diary
    .getByLabel(/^Punctuality/)
    .first()
    .waitFor()
  expect(await diya.count()).toBe(0)

  await record(true)
  // The diary shows the child as soon as the roll is corrected, with no reload and no change of
  // its clock.
  await diya.waitFor()
  // The driver's page is brought up to date by the passing of time, so its clock jumps 31 seconds
  // instead of the test waiting that long.
  await driver.clock.fastForward(31_000)
  await mark('Present')
  office.close()
})
