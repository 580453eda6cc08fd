/*
 * Plays the life of homework, class work, assessments and resources between teacher, student,
 * parent and colleague, each on a page of their own. Most steps are done on one page and awaited
 * on another, so they also check that open pages follow the server. Several tests let two people
 * change the same thing at once, or cut the connection, and check that nothing typed is lost and
 * nothing unread is replaced. Helpers enter a class, confirm a question and set dates, the latter
 * counted from today so that the tests do not age.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { button, panel, press, read, way, write } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

/**
 * The server behind these pages is at hand as well: one test reads what it has sent out, another
 * stops and restarts it.
 */
const { school, visit } = journey()

/** Signs in, and goes from the home of 5 A to one of its pages. */
async function inClass(person: string, viewport: typeof desk, path: string, name = 'Class 5 A') {
  const page = await visit(person, viewport)
  // The parent's home has a tab for each child, and the article of 5 A belongs to Ishaan's.
  if (person === 'parent') await page.getByRole('tab', { name: 'Ishaan Krishnan' }).click()
  await page.getByRole('article', { name }).getByRole('link', { name: 'More options' }).first().click()
  await way(page.locator('[data-screen=clsHome]'), path).click()
  return page
}

/** Presses a button, says yes, and reads the outcome. */
async function confirm(page: Page, name: string, yes: string, outcome: string) {
  // The second press may look for its button across the whole page, because of several alike the
  // last is taken, and a dialog comes after its page.
  await press(page, name)
  await press(page, yes)
  await read(page, outcome)
}

/**
 * Both numbers are days from today: 0 and 0 open and close it today, -2 and -1 make a period that
 * ended yesterday.
 */
async function setDates(page: Page, name: string, from: number, to: number) {
  await press(page, name)
  await page.getByLabel('Release Date').fill(addDays(today(), from))
  await page.getByLabel('Submit Date').fill(addDays(today(), to))
  await press(page, 'OK')
  await read(page, 'Changed to Dates!')
}

test('homework is set, answered with a photo, marked, solved, and copied by a colleague', async () => {
  const teacher = await inClass('teacher', desk, '/clsHomeWorkList')
  await teacher.getByRole('link', { name: 'Add', exact: true }).click()
  await teacher.getByLabel('Short Description').fill('Rivers of India')
  await teacher.getByLabel('Subject').selectOption('SOC')
  await teacher.getByLabel('Content Type').fill('Map work')
  await teacher.getByLabel('Grade Applicable for').selectOption('Grade5')
  await write(teacher, 'Content', 'Draw three rivers.')
  await write(teacher, 'Answer', 'Ganga, Narmada and Kaveri')
  await teacher.getByRole('group', { name: 'Is it Evaluated?' }).getByLabel('Yes').check()
  await teacher.getByLabel('Max Credits').fill('10')
  await press(teacher, 'Update')
  await press(teacher, 'Goto Rivers of India')
  // Released today and due today, so the parent can see it and still answer.
  await setDates(teacher, 'Change Dates', 0, 0)
  await confirm(teacher, 'Show/Hide', 'Yes, change to show!', 'Changed to Show!')
  await press(teacher, 'Notify')
  await teacher.getByLabel('Inform Class of Assignment').check()
  await press(teacher, 'OK')
  await read(teacher, 'Notified Class')
  // Until the message has gone out there is no first entry, the check fails on undefined, and poll
  // tries again.
  await expect.poll(() => school.sentTo('user-parent')[0]?.body).toContain('Rivers of India')

  const parent = await inClass('parent', phone, '/clsHomeWorkStdList')
  await press(parent, 'Goto Rivers of India')
  await press(parent, 'Click here')
  await write(parent, 'Answer Content', 'Here is my map.')
  let arrive = () => {}
  // The function given to a Promise runs at once, so arrive is the real resolver before the upload
  // can begin.
  const arrival = new Promise<void>(resolve => (arrive = resolve))
  // Holds every request for a file until arrive is called, which keeps the answer waiting for its
  // photo as long as the test needs.
  await parent.route('**/files/**', route => arrival.then(() => route.continue()))
  await parent.locator('input[type=file][multiple]').setInputFiles('server/sample/files/Painting.jpg')
  await press(parent, 'Insert')
  await parent.getByText('Waiting for the files').waitFor()
  // Leaving the page and returning must not drop the waiting answer. It is not sent yet, and goes
  // out by itself once the file has arrived, without a second press on Insert.
  await parent.goBack()
  await parent.goForward()
  await parent.getByText('You have not answered yet').waitFor()
  arrive()
  await parent.getByText('Answer is shown below. You can edit your answer').waitFor()

  await teacher.getByRole('tab', { name: 'Analyse' }).click()
  await press(teacher, 'Evaluate Ishaan Krishnan')
  await panel(teacher)
    .getByRole('link', { name: /^Painting.jpg/ })
    .waitFor()
  await press(teacher, 'Write/Edit Comment/Evaluation')
  await write(teacher, 'Teacher Comment', 'A fine map.')
  await panel(teacher).getByLabel('Marks').fill('9')
  // The parent sends a new answer while the teacher's comment and marks on the old one are typed
  // but not stored.
  await press(parent, 'Click here')
  await write(parent, 'Answer Content', 'Here is my second map.')
  await press(parent, 'Insert')
  await panel(teacher).getByText('Here is my second map.').waitFor()
  // Refused, because the marks were meant for the answer before. The text stays in the form, so a
  // second Insert after reading stores it.
  await press(teacher, 'Insert')
  await panel(teacher).getByText('Please read it again first.').waitFor()
  await press(teacher, 'Insert')
  await teacher.getByText('Evaluated by: Asha Sundaram').waitFor()
  await press(panel(teacher), 'Close')
  await teacher.getByRole('tab', { name: 'Main' }).click()
  // The submit date now lies in the past; the parent's page then shows the score and offers the
  // solution.
  await setDates(teacher, 'Change Dates', -2, -1)

  await parent.getByText('Evaluation/Score: 9').waitFor()
  await teacher.getByRole('tab', { name: 'Analyse' }).click()
  await press(teacher, 'Evaluate Ishaan Krishnan')
  await press(teacher, 'Write/Edit Comment/Evaluation')
  // A mark can still be changed after that, and the new one replaces the 9 on the parent's open
  // page.
  await panel(teacher).getByLabel('Marks').fill('8')
  await press(teacher, 'Insert')
  await parent.getByText('Evaluation/Score: 8').waitFor()
  await press(panel(teacher), 'Close')
  await teacher.getByRole('tab', { name: 'Main' }).click()
  await press(parent, 'Check Solution/Answers by clicking')
  await parent.getByText('Ganga, Narmada and Kaveri').waitFor()

  await confirm(teacher, 'Move to Central Repo', 'Yes, move it!', 'copied to central repo')
  const colleague = await visit('staffparent', desk, '/schlresSearch')
  await colleague.getByRole('searchbox').fill('rivers')
  // The search narrows the list while it is typed, so the count is asked again until one article
  // is left.
  await expect.poll(() => colleague.getByRole('article').count()).toBe(1)
  await press(colleague, 'Goto Rivers of India')
  await press(colleague, 'Copy to Class Online Assignment')
  // Options count from 0, so this passes over the first entry of the list.
  await colleague.getByRole('dialog').getByRole('combobox').selectOption({ index: 1 })
  await press(colleague, 'OK')
  await colleague.getByText('Moved to class').waitFor()
})

test('who types an answer goes on while the other parent sends one, and reads that before it is replaced', async () => {
  // Two pages of one sign-in stand for the two parents, one on a phone and one on a desk.
  const [slower, quicker] = [
    await inClass('parent', phone, '/clsHomeWorkStdList'),
    await inClass('parent', desk, '/clsHomeWorkStdList'),
  ]
  const answer = (page: Page) => page.getByRole('textbox', { name: 'Answer Content' })
  for (const page of [slower, quicker]) {
    await press(page, 'Goto Angles at home')
    await press(page, 'Click here')
  }
  await answer(slower).click()
  // Typed key by key into whatever has the focus, where fill would set the whole text at once.
  await slower.keyboard.type('The door')
  await write(quicker, 'Answer Content', 'The window')
  await press(quicker, 'Insert')
  await quicker.getByText('Answer is shown below').waitFor()
  await slower.getByText('See Answer by scrolling down').waitFor()
  // No click comes before this, so the arrival of the other answer must have left focus, caret and
  // text alone. 'The door' and this make 'The door of the kitchen'.
  await slower.keyboard.type(' of the kitchen')
  expect(await answer(slower).innerText()).toBe('The door of the kitchen')
  // The first Insert only shows the answer that came in between, and the other page still has 'The
  // window'. The second one replaces it.
  await press(slower, 'Insert')
  await slower.getByText('“The window”').first().waitFor()
  await quicker.getByText('The window', { exact: true }).waitFor()
  await press(slower, 'Insert')
  await quicker.getByText('The door of the kitchen').waitFor()
})

test('class work goes from a draft to its summary, and is found in skyline and folders', async () => {
  const teacher = await inClass('teacher', desk, '/clsWorklistTeach')
  await press(teacher, 'Add')
  await teacher.getByLabel('Title').fill('Clouds')
  await teacher.getByLabel('Subject').selectOption('SCI')
  await teacher.getByLabel('Lesson/Chapter').fill('Weather')
  await teacher.getByLabel('Grade/Class').selectOption('Grade5')
  await write(teacher, 'Description', 'Look up at noon.')
  await teacher.getByLabel('Type').selectOption('EvalY')
  // A field for date and time takes the day, a T and the time: here five in the afternoon, two
  // days from now.
  await teacher.getByLabel('To be done by').fill(`${addDays(today(), 2)}T17:00`)
  await press(teacher, 'Add Flip Learn')
  await teacher.getByText('Class work Posted').waitFor()
  await button(teacher, 'Close').last().click()
  await teacher.getByRole('tab', { name: 'Folder' }).click()
  // Each press opens the next level: the subject, then the lesson, then the work itself.
  for (const name of ['Science', 'Weather', 'Clouds']) await teacher.getByText(name, { exact: true }).click()
  await confirm(teacher, 'Change Status', 'Yes, change it!', 'notified.')

  const student = await inClass('student', phone, '/clsWorklist')
  await student.getByRole('tab', { name: 'Chart' }).click()
  await student.getByRole('button', { name: /^Science/ }).click()
  await press(student, 'Clouds')
  // Each entry holds the button that opens the form, the text to write, and the button that sends
  // it.
  for (const [open, text, send] of [
    ['Write comment', 'What if it rains?', 'Add Comment'],
    ['Write Response', 'I saw a white one.', 'Add Response'],
  ] as const) {
    await press(student, open)
    await write(student, 'Description', text)
    await press(student, send)
    await teacher.getByText(text).waitFor()
    await button(student, 'Close').last().click()
  }

  await press(teacher, 'Rate')
  await teacher.getByRole('radio', { name: '4' }).check()
  await press(teacher, 'OK')
  await read(teacher, 'You gave: 4')
  await press(teacher, 'Rate')
  // Chosen but not confirmed while the student adds another response. OK is then refused, so the 4
  // given before stands, and the student sees 4 stars at the end.
  await teacher.getByRole('radio', { name: '3' }).check()
  await press(student, 'Write Response')
  await write(student, 'Description', 'And a grey one.')
  await press(student, 'Add Response')
  await button(student, 'Close').last().click()
  await teacher.getByText('And a grey one.').waitFor()
  await press(teacher, 'OK')
  await read(teacher, 'Please read it again first.')
  await teacher.getByText('The response was changed after it was rated.').waitFor()
  await press(teacher, 'Summary')
  await write(teacher, 'Final Summary', 'Clouds are water.')
  await press(teacher, 'Update Class Work')
  await confirm(teacher, 'Change Status', 'Yes, change it!', 'summarise for the students')
  await student.getByText('Clouds are water.').waitFor()
  await student.getByRole('img', { name: '4 of 5 stars' }).waitFor()
})

/**
 * Kind, question, options and key. The key counts the options from 1, so '2' is Steam and '1,3'
 * are Ice and 'Water at t<zero'. That last one has a sign that also begins a tag, and must come
 * through as plain text.
 */
const questions = [
  ['Yes/No', 'Is ice water?', [], '1'],
  ['Select Options(Single)', 'Which is a gas?', ['Snow', 'Steam', 'Mud', 'Sand'], '2'],
  ['Select Options(Multiple)', 'Which are solid?', ['Ice', 'Rain', 'Water at t<zero'], '1,3'],
  ['Open Ended', 'Why does it rain?', [], ''],
] as const

test('an assessment is built, answered across a lost connection, evaluated and read', async () => {
  const teacher = await inClass('teacher', desk, '/quizMainClsList')
  await press(teacher, 'Add')
  await teacher.getByLabel('Short Description').fill('Water')
  await teacher.getByLabel('Subject').selectOption('SCI')
  await teacher.getByLabel('Grade Applicable for').selectOption('Grade5')
  await write(teacher, 'Assessment Description', 'Four questions.')
  await press(teacher, 'Insert')
  await teacher.getByText('Updated.').waitFor()
  await button(teacher, 'Close').last().click()
  await press(teacher, 'Goto Water')
  await press(teacher, 'Question')
  for (const [type, question, options, key] of questions) {
    await write(teacher, 'Question Description', question)
    await teacher.getByLabel(type).check()
    // Places count from 0 and the labels from 1.
    for (const [place, option] of options.entries()) await teacher.getByLabel(`Option ${place + 1}`).fill(option)
    if (key) await teacher.getByLabel('Correct Answer').fill(key)
    await press(panel(teacher), 'Add')
    // The question leaves the panel once it is added; writing the next one earlier could mix the
    // two.
    await panel(teacher).getByText(question).waitFor({ state: 'detached' })
    await press(teacher, 'Dismiss')
  }
  await press(panel(teacher), 'Close')
  await press(teacher.getByRole('row', { name: /Which is a gas/ }), 'Edit')
  // Taken from the end, so Snow and Steam keep their places and the key '2' still means Steam. The
  // student later finds two choices.
  for (const option of ['Option 4', 'Option 3']) {
    // A click waits until the panel stands still, and emptying is a key press that needs the focus.
    await teacher.getByLabel(option).click()
    await teacher.getByLabel(option).fill('')
    expect(await teacher.getByLabel(option).inputValue()).toBe('')
  }
  await press(teacher, 'Update')
  // A new one begins empty, also while the panel shows another.
  for (const [kind, field] of [
    ['Question', 'Question Description'],
    ['Placeholder', 'Placeholder Description'],
  ] as const) {
    await button(teacher, kind).last().press('Enter')
    await panel(teacher)
      .getByRole('heading', { name: `Create ${kind}` })
      .waitFor()
    // An empty editor may still hold a line break, so only visible characters count as text.
    expect(await panel(teacher).getByRole('textbox', { name: field }).innerText()).not.toMatch(/\S/)
  }
  await press(panel(teacher), 'Close')
  await setDates(teacher, 'Set Dates', 0, 0)
  await confirm(teacher, 'Show Hide', 'Yes, change to show!', 'Changed to Show!')

  const student = await inClass('student', phone, '/quizMainClsListStd')
  const start = () => press(student, 'Click here to Answer as Kabir Anand')
  // Waits for 'Answered' before going on, so no question is left while its answer is still on the
  // way.
  const submit = async () => {
    await press(student, 'Submit Answer')
    await student.getByText('Answered', { exact: true }).waitFor()
    await press(student, 'Next')
  }
  await press(student, 'Goto Water')
  await start()
  await student.getByLabel('Yes').check()
  await submit()
  await student.getByLabel('Snow').check()
  expect(await student.getByRole('radio').count()).toBe(2)
  await submit()

  // The server stops between two questions. What is ticked while it is away must still be there
  // when the student comes back to the question, and can be submitted once the connection has
  // returned.
  await school.kill()
  await student.getByRole('img', { name: 'No connection' }).waitFor()
  for (const option of ['Water at t<zero', 'Ice']) await student.getByLabel(option).check()
  // Going elsewhere does not throw the unsent answer away: the page says that one is waiting and
  // leads back to it.
  await press(student, 'Prev')
  await student.getByText('Another answer is not submitted yet.').waitFor()
  await press(student, 'Go there')
  await school.start()
  await student.getByRole('img', { name: 'No connection' }).waitFor({ state: 'detached' })
  await submit()
  await write(student, 'Enter your answer', 'Clouds get heavy.')
  await submit()
  // After a reload the page has only what was stored, so the tick found below was submitted and
  // not just remembered on the screen.
  await student.reload()
  await start()
  expect(await student.getByLabel('Yes').isChecked()).toBe(true)

  await teacher.reload()
  await teacher.getByRole('tab', { name: 'Status' }).click()
  await press(teacher, 'Evaluate')
  await read(teacher, 'Done please check')
  await press(teacher, 'Check Kabir Anand')
  await press(teacher, 'Evaluate and give Marks')
  // The open question has no key to be checked against, so its marks are given by hand: half of
  // one.
  await teacher.getByPlaceholder('Marks').fill('0.5')
  await press(teacher, 'OK')
  await teacher.getByText('Answer Recorded..').waitFor()
  await teacher.getByText('Answer Partly Correct').waitFor()
  await press(panel(teacher), 'Close')
  await confirm(teacher, 'Close for Answering', 'Yes, Toggle !', 'Toggled for answering!')

  // Yes gives 1, Snow gives 0, the two solid ones give 1 and the open question 0.5: together 2.5
  // of 4.
  await student.getByText('2.5 / 4').waitFor()
  await student.goBack()
  await student.getByRole('tab', { name: 'Analyse' }).click()
  await press(student, 'Run Report')
  await student.getByText('Water', { exact: true }).click()
  // The wrong answer is the Snow chosen for the gas.
  await panel(student).getByText('Student Answered - Answer Not Correct').waitFor()
})

test('a resource for a student reaches the family', async () => {
  const principal = await visit('principal', desk, '/resupd5')
  await principal.getByRole('combobox', { name: 'For' }).selectOption('student')
  await principal.getByRole('combobox', { name: 'Choose' }).fill('Ishaan Krishnan')
  await principal.getByRole('option', { name: /Ishaan Krishnan/ }).click()
  await principal.getByLabel('Short Description').fill('More sums')
  await principal.getByLabel('Paste a Link').fill('https://example.org/sums')
  await press(principal, 'Insert')

  const parent = await visit('parent', phone)
  await parent.getByRole('tab', { name: 'Ishaan Krishnan' }).click()
  // A parent reaches the resources through the child's own page, which is where one for a single
  // student belongs.
  await parent.locator('a[href^="/stdHome/"]').first().click()
  await way(parent, '/resourcesStudent').click()
  const view = parent.getByRole('article', { name: 'More sums' }).getByRole('link', { name: 'View' })
  expect(await view.getAttribute('href')).toBe('https://example.org/sums')
})

test('the questions stay in their places while a student answers, whatever the teacher deletes', async () => {
  const student = await inClass('student', phone, '/quizMainClsListStd')
  await student.getByRole('button', { name: /^Goto/ }).first().click()
  // Read from the student's page, so that the teacher opens the same assessment whichever came
  // first in the list.
  const name = await student.locator('[data-screen=clsQuizMainStd] h2').first().textContent()
  await press(student, /^Click here to Answer as/)
  await press(student, 'Next')
  const step = student.getByRole('tabpanel')
  // The second question as the student sees it, to be compared once the first is gone.
  const before = await step.textContent()

  const teacher = await inClass('teacher', desk, '/quizMainClsList')
  await press(teacher, `Goto ${name}`)
  // Rows count from 0 and the first is the heading, so this deletes the first question, which the
  // student has just passed.
  await press(teacher.getByRole('row').nth(1), 'Delete')
  await press(teacher, 'Yes, delete it!')
  await press(student, 'Prev')
  await student.getByText('The teacher has taken this question out.').waitFor()
  // If the places had closed up, the third question would now stand here.
  await press(student, 'Next')
  expect(await step.textContent()).toBe(before)
})

test('the choice of a class closes by Escape, and by a press beside it', async () => {
  const teacher = await inClass('teacher', desk, '/clsHomeWorkList')
  await press(teacher, /^Goto/)
  // The point 5, 5 is in the top left corner of the window, beside the dialog.
  for (const dismiss of [() => teacher.keyboard.press('Escape'), () => teacher.mouse.click(5, 5)]) {
    await press(teacher, 'Copy to Class')
    const choice = teacher.getByRole('dialog', { name: 'Select class' })
    // Something is chosen before closing, so the list has been in use when Escape comes.
    await choice.getByRole('combobox').selectOption({ index: 1 })
    await dismiss()
    await choice.waitFor({ state: 'detached' })
  }
})

// Each list is entered with its class in the address, and must be shown again after the deletion,
// not the page of a record that is gone.
test.each(['/clsHomeWorkList', '/quizMainClsList', '/clsWorklistL'])(
  'whoever deletes what was chosen in %s is back there',
  async list => {
    const teacher = await visit('teacher', desk, `${list}?class=GRN-${sampleYear().year}-5-A`)
    await press(teacher, /^Goto/)
    await confirm(teacher, 'Delete', 'Yes, delete it!', 'deleted')
    // The star at the end lets the address carry its query.
    await teacher.waitForURL(`**${list}*`)
  },
)

test('a parent is told for which child the homework is', async () => {
  const parent = await inClass('parent', phone, '/clsHomeWorkStdList')
  // The name is checked on the list and again on the single homework, since a parent may have
  // several children.
  await parent.getByText('Ishaan Krishnan · 5 A').waitFor()
  await press(parent, /^Goto/)
  await parent.locator('[data-screen=clsHomeWorkStdDisp]').getByText('Ishaan Krishnan · 5 A').waitFor()
})

test('what a child has answered, and what was said to it, stays to be read after a change of class', async () => {
  // Speaks to the server as the principal without a page, as the change of class is only the
  // preparation here.
  const office = await connectTo(school, 'principal')
  const [before, now] = ['5-A', '5-B'].map(name => `GRN-${sampleYear().year}-${name}`)
  const child = { idSelected: 'GRN-S1001' }
  // Ishaan leaves 5 A and joins 5 B before the parent signs in, so the parent's page starts with
  // the new class.
  await office.call('stdRemoveGroup', { ...child, groupsName: before })
  await office.call('stdAddGroup', { ...child, groupsName: now })
  // The address still names the old class, to which the homework and the assessment belong.
  const about = `class=${before}&student=${child.idSelected}`
  const parent = await visit('parent', phone, `/clsHomeWorkStdDisp?${about}&record=${before}-homework-2`)
  await parent.getByRole('heading', { name: "Teacher's Comment" }).waitFor()
  await open(parent, `/quizMainClsStdListOne?${about}&record=${before}-quiz-0`)
  await parent.getByText('Scored').waitFor()
})
