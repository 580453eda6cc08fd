/*
 * Covers surveys and memos, how pupils say they feel, and the daily check-in on health. An answer
 * is given on one side, by a parent's page or client, and then looked for on the other, in the
 * reports, tables and charts of the staff. The survey test rests on two lists that are worked
 * through by position: `questions` prepares what `answers` later fills in. The last test moves the
 * page's clock instead of waiting for the afternoon.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { momentOn, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { button, press, read, tab, way } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

/**
 * With several boxes of that name on the page, the last one is written to.
 */
const write = (page: Page, name: string, text: string) => page.getByRole('textbox', { name }).last().fill(text)
const follow = (page: Page, name: string) => page.getByRole('link', { name }).first().click()

/**
 * The order counts: the answers in the survey test are matched to these by position. The function
 * fills in what a type needs beyond its code and text, and is left out where there is nothing
 * more.
 */
const questions: [type: string, fill?: (page: Page) => Promise<unknown>][] = [
  ['Yes/No'],
  ['Select Options(Single)', page => offer(page, 'Bus', 'Bicycle')],
  ['Open Ended'],
  ['Select Options(Multiple)', page => offer(page, 'Chess', 'Choir', 'Judo')],
  ['Slider(5 Point)', page => page.getByLabel('enter 6 Labels').fill('Best,Good,Fair,Poor,Worst,NA')],
  ['Slider(10 Point)'],
]

async function offer(page: Page, ...options: string[]) {
  // The number is chosen first, so that there are as many fields as options. They are labelled
  // from 1, while `entries` counts from 0.
  await page.getByLabel('Number of Options').selectOption(String(options.length))
  for (const [place, option] of options.entries()) await page.getByLabel(`Option ${place + 1}`).fill(option)
}

test('a survey is prepared, launched, answered for one of two children and reported', async () => {
  const principal = await visit('principal', desk)
  await open(principal, '/campaign')
  await press(principal, 'Add')
  await principal.getByLabel('Campaign Description').fill('Ways to school')
  await principal.getByLabel('Campaign Type').selectOption('survey')
  for (const note of ['Cover Note', 'Request Note', 'Reminder Note']) await write(principal, note, `The ${note}`)
  await principal.getByLabel('Target').selectOption('parent')
  await press(principal, 'Add Campaign')
  await principal.getByText('Posted').waitFor()
  await press(principal, 'Close')
  await follow(principal, 'Goto Ways to school')

  await press(principal, 'Target Group')
  for (const name of [/^5 A - /, /^2 A - /]) await principal.getByRole('checkbox', { name }).check()
  await press(principal, 'Update Campaign')
  await press(principal, 'Add Question')
  for (const [place, [type, fill]] of questions.entries()) {
    await principal.getByLabel('Question Code').fill(`q${place + 1}`)
    await principal.getByRole('dialog').locator('[contenteditable]').fill(`Asking ${type}`)
    await principal.getByRole('radio', { name: type }).check()
    await fill?.(principal)
    await press(principal, 'Add')
    // An empty code shows that the question was taken and the form cleared. Going on earlier, the
    // next code could be typed into a form that is about to be emptied.
    await expect.poll(() => principal.getByLabel('Question Code').inputValue()).toBe('')
  }
  await press(principal, 'Close')
  await press(principal, 'Change Status')
  await principal.getByRole('dialog').getByRole('combobox').selectOption('Launch Campaign')
  await press(principal, 'OK')
  await read(principal, 'It has been changed.')

  const parent = await visit('parent', phone)
  await open(parent, '/campaignListRespond')
  await follow(parent, 'Select Ways to school')
  await press(parent, 'Respond as Ishaan Krishnan')
  // One for each of the `questions`, in the same order; a new question there needs its answer
  // here.
  const answers = [
    () => parent.getByRole('radio', { name: 'No' }).check(),
    () => parent.getByRole('radio', { name: 'Bicycle' }).check(),
    () => write(parent, 'Your answer', 'A <b>safer</b> crossing'),
    () =>
      parent
        .getByLabel('Chess')
        .check()
        .then(() => parent.getByLabel('Judo').check()),
    () => parent.getByRole('slider').fill('1'),
    async () => {
      // This slider already stands at 10, the answer that is wanted. Moving it to 9 and pressing
      // "Next" brings the notice that nothing is recorded; only then is it put back to 10 and
      // recorded by the loop.
      expect(await parent.getByRole('slider').inputValue()).toBe('10')
      await parent.getByRole('slider').fill('9')
      await press(parent, 'Next')
      await parent.getByText('not recorded yet. Click').waitFor()
      await parent.getByRole('slider').fill('10')
    },
  ]
  for (const [place, give] of answers.entries()) {
    await press(parent, 'Next')
    await give()
    // Only for the first question, at place 0: going on without recording must offer a way back to
    // it.
    if (!place) {
      await press(parent, 'Next')
      await press(parent, 'Go there')
    }
    await press(parent, 'Record my input')
    // The button goes once the answer is in. Pressing "Next" before that could run into the notice
    // about an unrecorded answer.
    await button(parent, 'Record my input').waitFor({ state: 'detached' })
  }
  await press(parent, 'Next')
  await parent.getByText('Thank you for the response').waitFor()
  await press(parent, 'Prev')
  // The five-point slider was recorded as 1 and the last one as 10, so the poll also gives the
  // page time to leave the last question.
  await expect.poll(() => parent.getByRole('slider').inputValue()).toBe('1')
  await press(parent, 'Close')
  await parent.getByText('You are not allowed to answer again').waitFor()
  // The look-ahead passes over the child who has answered and finds the other one.
  await parent.getByRole('button', { name: /^Respond as (?!Ishaan)/ }).click()
  await press(parent, 'Next')
  await parent.getByText('Not answered').waitFor()
  // The first child's "No" must not show up as an answer for the second.
  expect(await parent.getByRole('radio', { checked: true }).count()).toBe(0)

  await tab(principal, 'Response')
  await press(principal, 'Details of 5-A')
  await principal.getByRole('region', { name: 'Respondent List', exact: true }).getByText('Ishaan Krishnan').waitFor()
  await press(principal, 'Close')
  await tab(principal, 'Reports')
  // The tags are part of the cell's text, so the report shows what was typed and doesn't turn it
  // into bold print.
  await principal.getByRole('cell', { name: 'A <b>safer</b> crossing' }).waitFor()
  // One respondent, who ticked Judo: 1 of 1 makes 100%.
  await principal.getByRole('row', { name: 'Judo 1 100%' }).waitFor()
})

test('a teacher acknowledges a memo, and reads how the class feels', async () => {
  const teacher = await visit('teacher', phone)
  await open(teacher, '/campaignlaunch/GRN-campaign-safety')
  await teacher.getByRole('button', { name: 'Respond as' }).click()
  await press(teacher, 'Acknowledge I have Read')
  await teacher.getByText('You have already answered').waitFor()
  await open(teacher, '/')
  await teacher.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).first().click()
  await way(teacher, '/gdfhappyreport4').click()
  await teacher.getByRole('heading', { name: '5 - A Happiness Report' }).waitFor()
  await teacher.locator('#gdfDetail1').waitFor()
})

test('a wish for help is noted and closed, and shows in the tables and charts', async () => {
  const parent = await connectTo(school, 'parent')
  // Sent by a client, as this test is about what the staff make of it. The words about the
  // swimming test are what the data, the report and its table are searched for later.
  await parent.call('gdfUpdate', {
    schoolID: 'GRN',
    creationDate: new Date(),
    regDate: today(),
    sparm: { student1: true, studentId1: 'GRN-S1001', gdfDt: today(), gdfFlgType: 'Pre' },
    happy1: 'Scared',
    happyChk1: 'Yes',
    happyChkMsg1: 'Of the swimming test',
    happyChk1Help: 'Yes1',
  })
  parent.close()

  const counsellor = await visit('counsellor', desk)
  await open(counsellor, '/gdffeedback')
  // The same row is followed all the way: in progress after the note, gone once it is closed, and
  // back when closed ones are included.
  const request = counsellor.getByRole('row', { name: 'Ishaan Krishnan' })
  await press(request, 'Notes')
  await press(counsellor, 'Add Notes')
  await write(counsellor, 'Session Notes', 'We visited the pool together.')
  await press(counsellor, 'Insert')
  await counsellor.getByText('Noted.').waitFor()
  // Looked up in its own dialog, because the request's row has a "Close" too, which ends the
  // request and not the dialog.
  await press(counsellor.getByRole('dialog', { name: 'Insert Session Notes' }), 'Close')
  await counsellor.getByRole('article').getByText('We visited the pool together.').waitFor()
  await tab(counsellor, 'Data')
  await counsellor.getByText('Of the swimming test').waitFor()
  await counsellor.keyboard.press('Escape')
  await request.getByText('InProgress').waitFor()
  await press(request, 'Close')
  await press(counsellor, 'Yes, close it!')
  await read(counsellor, 'It has been closed.')
  await request.waitFor({ state: 'detached' })
  await press(counsellor, 'Include Closed')
  await request.waitFor()

  await open(counsellor, '/gdfexcelRep')
  await press(counsellor, 'Run Report')
  await counsellor.getByLabel('Date From').fill(today())
  for (const name of ['Student', 'Scared']) await counsellor.getByRole('radio', { name }).check()
  await press(counsellor, 'Get Report')
  await counsellor.getByRole('cell', { name: 'Of the swimming test' }).waitFor()

  await open(counsellor, '/gdfexcelDash')
  await press(counsellor, 'Run for Class Detail')
  await counsellor.getByRole('checkbox', { name: '5-A' }).check()
  await press(counsellor, 'Get Report')
  const ofToday = counsellor.locator('#gdfClass2 tbody tr').last().locator('td')
  // The last row has seven cells, and the single feeling sent above gives a 1 in the sixth and
  // zeros elsewhere. It is polled because `allTextContents` takes the table as it stands.
  await expect.poll(() => ofToday.allTextContents()).toEqual(['0', '0', '0', '0', '0', '1', '0'])
})

test('the temperature of somebody unwell starts at 98.2', async () => {
  const office = await connectTo(school, 'principal')
  // Switched on for the school before the nurse's page opens, as the questions about health are
  // tried with it.
  await office.write('school', { update: 'GRN', change: { set: { optSklCovid: true } } })
  office.close()
  const page = await visit('nurse', phone)
  // Only the date stands still; timers go on, so the page can still animate and load. The reload
  // lets the page start at nine in the morning.
  await page.clock.setFixedTime(momentOn(today(), '09:00'))
  await page.reload()
  await page.locator('.bottom-bar').getByText('Help').click()
  await page
    .getByRole('group', { name: /cold or fever/ })
    .getByLabel('Yes')
    .check()
  expect(await page.getByLabel('Check your temperature').inputValue()).toBe('98.2')

  // What wasn't sent by then is no answer to the afternoon's check-in.
  const mood = page.getByRole('radio', { name: 'Happy' })
  await mood.check()
  // From morning to afternoon without a reload: the open page itself has to notice that another
  // check-in is due.
  await page.clock.setFixedTime(momentOn(today(), '16:00'))
  // Both presses at once: the sheet is still sliding out.
  await page.getByRole('button', { name: 'Close', exact: true }).dispatchEvent('click')
  await page.locator('.bottom-bar').getByText('Help').dispatchEvent('click')
  await mood.waitFor()
  // "Happy" was ticked in the morning but not sent, so the afternoon's sheet has to start with
  // nothing chosen.
  expect(await page.getByRole('radio', { checked: true }).count()).toBe(0)
})
