/*
 * Follows messages from writing through approval to their readers. Browser pages show what people
 * see and press, while direct connections act as a signed-in person without a page: they prepare
 * what a page is then checked for, and try what a form wouldn't offer, such as a student approving
 * a message. Both work on the one school from `journey()`, where messages like 'GRN-waiting-1'
 * must already be waiting. Connections stay open during a test, gather the documents subscribed to
 * and are closed by the test itself.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { approve } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

/** Opens the form for one of the person's classes. */
async function writeIn(page: Page, of: string | RegExp) {
  await page.getByRole('button', { name: 'Write Message' }).click()
  await page.getByRole('button', { name: of }).first().click()
  // Callers fill in the form right after this, so it has to be reached first. The pattern leaves
  // open what stands before and after the screen's name.
  await page.waitForURL('**/createmsgclsFrmHome*')
}

/**
 * Expects the recipients to be chosen already, where the form asks for them. It returns once the
 * message is posted, so others can be checked for it straight away.
 */
async function send(page: Page, subject: string, text: string) {
  await page.getByLabel('Subject').fill(subject)
  await page.getByRole('textbox', { name: 'Message' }).fill(text)
  await page.getByRole('button', { name: 'Send' }).click()
  await page.getByText('Message has been posted').waitFor()
}

test('what a teacher writes to a class reaches its parents once it is approved', async () => {
  // All three pages are open before anything is written, so the principal and the parent have to
  // receive the message without loading their pages again.
  const [teacher, principal, parent] = await Promise.all([
    visit('teacher', phone),
    visit('principal', desk, '/approveMsg'),
    visit('parent', phone, '/msglist/Clear'),
  ])
  await writeIn(teacher, 'Class 5 A')
  // Sends too early twice: first without a recipient, then without a text. Each gets its own
  // answer, and the notice is dismissed before the real sending.
  await teacher.getByRole('button', { name: 'Send' }).click()
  await teacher.getByText('Choose whom the message is for.').waitFor()
  await teacher.getByLabel('Message for').selectOption('Class')
  await teacher.getByRole('button', { name: 'Send' }).click()
  await teacher.getByText('You need to write something').first().waitFor()
  await teacher.getByRole('button', { name: 'Dismiss' }).click()
  await send(teacher, 'A visitor', 'An astronaut comes to see us.')

  await principal.getByRole('tab', { name: 'Super Approver 8', selected: true }).waitFor()
  const waiting = principal.getByRole('article', { name: 'A visitor' })
  await waiting.getByText('An astronaut comes to see us.').waitFor()
  const published = parent.getByRole('article', { name: 'A visitor' })
  // `count()` looks once and doesn't wait. It means something here because the principal already
  // has the message, so it has been stored by now.
  expect(await published.count()).toBe(0)

  await waiting.getByRole('button', { name: 'Not Approve' }).click()
  await principal.getByPlaceholder('Write reason').fill('Please say when')
  await principal.keyboard.press('Enter')
  await principal.getByText('You gave reason: Please say when').waitFor()
  // Without `exact`, any button whose name contains 'ok' would match too.
  await principal.getByRole('button', { name: 'OK', exact: true }).click()
  await waiting.waitFor({ state: 'detached' })

  await teacher.goBack()
  await teacher.getByRole('link', { name: 'Check Approve' }).click()
  await teacher.getByRole('tab', { name: 'My Message' }).click()
  const own = teacher.getByRole('article', { name: 'A visitor' })
  await own.getByText(/^Reason: Please say when by:principal /).waitFor()
  await own.getByRole('button', { name: 'Edit' }).click()
  await teacher.getByLabel('Subject').fill('A visitor on Monday')
  await teacher.getByRole('button', { name: 'Update' }).click()
  await teacher.getByText('Message updated').waitFor()
  await teacher.getByRole('dialog').getByRole('button', { name: 'Send for reapproval' }).click()

  // The subject is now 'A visitor on Monday'. `waiting` and `published` still find it, since a
  // name given as a string also matches part of a longer one.
  await approve(waiting, 'Super')
  await principal.getByText('Message approved').waitFor()
  await published.getByText('An astronaut comes to see us.').waitFor()
})

test('the report still knows a refusal when its message has been sent again or deleted', async () => {
  const [teacher, approver] = await Promise.all([connectTo(school, 'teacher'), connectTo(school, 'principal')])
  // The text sent names 'somebody', yet the report below shows 'by:principal'. Who refused is thus
  // not taken from what the client writes.
  const refuse = (reason: string) =>
    approver.write('msgstemp', {
      update: 'GRN-waiting-5',
      change: { set: { status: 'Rejected', statusDesc: `Reason: ${reason} by:somebody` } },
    })
  await refuse('Too <b>dark</b>')
  // Without a status the message is waiting once more, so it can be refused a second time and
  // leaves two refusals to report.
  await teacher.write('msgstemp', { update: 'GRN-waiting-5', change: { unset: ['status', 'statusDesc'] } })
  await refuse('Still dark')
  // From here on the message itself is gone, and the report has to know both refusals without it.
  expect(await teacher.write('msgstemp', { remove: 'GRN-waiting-5' })).toEqual({})
  expect(await teacher.call('msgRejRep', 'GRN', today(), today())).toMatchObject({ error: { refused: true } })
  teacher.close()
  approver.close()

  const principal = await visit('principal', desk, '/repAdminMsgsRejection')
  const run = principal.getByRole('button', { name: 'Get Report' })
  // A row's name joins the texts of its cells, so both refusals of this message match. The later
  // one is expected first: `first()` is 'Still dark', `last()` is 'Too dark'.
  const garden = principal.getByRole('row', { name: /Meenakshi Rao Asha Sundaram Our garden This is how far/ })
  const yesterdays = principal.getByRole('row', { name: /Pizza on Friday/ })
  await run.click()
  await principal.getByText('Date needs to be entered').waitFor()
  // With only the first date given, the second takes the same day, so the report covers today
  // alone.
  await principal.getByLabel('Date From').fill(today())
  await run.click()
  await principal.getByText('Defaulting to from Date').waitFor()
  await garden.first().getByText('Reason: Still dark by:principal').waitFor()
  // The tags are looked for as plain text. Had they been taken as markup, the reason would read
  // without them and not be found.
  await garden.last().getByText('Reason: Too <b>dark</b> by:principal').waitFor()
  // Looks only after today's rows have arrived, as a table still empty would pass as well.
  expect(await yesterdays.count()).toBe(0)

  for (const day of ['Date From', 'Date To']) await principal.getByLabel(day).fill(addDays(today(), -1))
  await run.click()
  await yesterdays.waitFor()
  expect(await garden.count()).toBe(0)
  // Not by the home: what it says to whoever arrives would take the step back for its own.
  await open(principal, '/eventmgmt')
  // The report has to be gone before the step back; otherwise the rows waited for next could be
  // those that never left. They must return without another press of the button.
  await run.waitFor({ state: 'detached' })
  await principal.goBack()
  await yesterdays.waitFor()
})

test('a parent writes to the class teacher', async () => {
  const [parent, teacher] = await Promise.all([visit('parent', phone), visit('teacher', desk, '/approveMsg')])
  await writeIn(parent, 'Class 5 A')
  await parent.getByLabel('Message for').selectOption('Teacher')
  await parent.getByRole('combobox', { name: 'Teacher' }).click()
  await parent.getByRole('option', { name: /Asha Sundaram/ }).click()
  // Closes the list of teachers, so that it doesn't lie over the rest of the form.
  await parent.keyboard.press('Escape')
  await send(parent, 'The dentist', 'Ishaan leaves at eleven.')

  // The teacher approves as 'Primary', where the principal above did so as 'Super'.
  await approve(teacher.getByRole('article', { name: 'The dentist' }), 'Primary')
  await teacher.getByText('Message approved').waitFor()
  await teacher.getByRole('link', { name: 'Messages HW,CW' }).click()
  const message = teacher.getByRole('article', { name: 'The dentist' })
  await message.getByText('Message for Asha Sundaram (E104) by Deepa Krishnan from Parent of').waitFor()
})

test('a quick note of homework waits for the approvers of its class', async () => {
  const [teacher, approver] = [
    await visit(undefined, phone, '/workshop.html?piece=note&as=teacher'),
    await connectTo(school, 'principal'),
  ]
  // Subscribed before the note is sent, so that it arrives among the documents by itself.
  await approver.subscribe('messagesApproveNew')
  await send(teacher, 'Page 33', 'Exercises 1 to 3')
  // A function, so that each poll searches the documents as they are then; until the note arrives
  // it gives undefined. Only subject and text were typed: kind, class and sender have to be added
  // by the application.
  const note = () => [...approver.documents.values()].find(each => each.msgSubject === 'Page 33')
  await expect.poll(note).toMatchObject({
    msgType: 'HomeWork',
    msgFrom: 'Teacher of Class 5 A',
    msgFor1: ['5-A'],
    stdTeachMsg: ['Students', 'Teachers'],
    creationBy: 'Asha Sundaram',
  })
  approver.close()
})

test('a student neither reads, writes nor approves what is not the student’s', async () => {
  const student = await connectTo(school, 'student')
  // The high limit keeps a forbidden message from being absent merely because the list was cut
  // short.
  await student.subscribe('messages', { limit: 1000 })
  await student.subscribe('messagesApproveNew')
  const subjects = [...student.documents.values()].map(each => each.msgSubject)
  // What the student may read is checked first, as an empty list would pass the checks for absence
  // too.
  expect(subjects).toContain('Parents’ evening')
  expect(subjects).toContain('Chess in the break')
  for (const other of [
    'Staff meeting',
    'Ishaan’s glasses',
    'Health week',
    'Lost water bottle',
    'The gate in the morning',
  ])
    expect(subjects).not.toContain(other)

  const refused = { error: expect.objectContaining({ refused: true }) }
  const own = [...student.documents.values()].find(each => each.msgSubject === 'Chess in the break')!
  expect(await student.call('addMessages', own._id, new Date())).toEqual(refused)
  expect(await student.call('addMessages', 'GRN-waiting-1', new Date())).toEqual(refused)
  // Every change concerns the student's own message, so it is the field that decides: `appr` and
  // `status` are refused, the subject is accepted.
  const change = (set: object) => student.write('msgstemp', { update: own._id, change: { set } })
  expect(await change({ appr: 'GRN' })).toEqual(refused)
  expect(await change({ status: 'Approved' })).toEqual(refused)
  expect(await change({ msgSubject: 'Chess at noon' })).toEqual({})
  expect(await student.write('msgstemp', { remove: 'GRN-waiting-1' })).toEqual(refused)

  const { appr } = own as { appr: string }
  const as = (msgRole: string) => ({ msgRole, msgFrom: `from ${msgRole} of Class 5 A` })
  // A note the student is allowed to write. Each variant below overrides part of it through
  // `more`, and since the plain note is accepted at the end, the refusals come from what was
  // changed.
  const note = { school: 'GRN', ...as('Student'), msgFor: 'Class', msgClass: [appr], appr, message: 'Hello' }
  // A new id for each attempt keeps a refusal from being about an id already taken.
  const write = (more: object) =>
    student.write('msgstemp', { insert: { _id: `try-${Math.random()}`, ...note, ...more } })
  // In turn: another role, addressed to the administration; the role of a teacher; a sender that
  // doesn't fit the role; a single student as recipient; another class; another class beside the
  // own; and a note that already carries a decision.
  for (const more of [
    { ...as('SchoolAdmin'), msgFor: 'Admin', appr: 'GRN' },
    as('Teacher'),
    { msgFrom: 'from the principal' },
    { msgFor: 'Student', msgStudent: ['S1001'] },
    { appr: appr.replace('5-A', '5-B'), msgClass: [appr.replace('5-A', '5-B')] },
    { msgClass: [appr, appr.replace('5-A', '5-B')] },
    { status: 'Rejected', statusDesc: 'x' },
  ])
    expect(await write(more), JSON.stringify(more)).toEqual(refused)
  // Who writes is told by the session.
  expect(await write({ _id: 'as-principal', creationId: 'user-principal', creationBy: 'Meenakshi Rao' })).toEqual({})
  expect(student.documents.get('msgstemp as-principal')).toMatchObject({
    creationId: 'user-student',
    creationBy: 'Kabir Anand',
  })
  student.close()
})

test('a press on a message that has only just come under the mouse approves nothing', async () => {
  const [principal, colleague, parent] = await Promise.all([
    visit('principal', desk, '/approveMsg'),
    connectTo(school, 'principal'),
    connectTo(school, 'parent'),
  ])
  await parent.subscribe('messages', { limit: 100 })
  const leaf = [...parent.documents.values()].find(({ msgSubject }) => msgSubject === 'Bring a leaf')!
  // Sent one after the other, so that the comments wait in a known order and 'Two' moves up when
  // 'One' goes.
  for (const comment of ['One', 'Two', 'Three']) await parent.call('addComment', { ...leaf, parent: leaf._id, comment })
  await colleague.subscribe('messagesApproveNew')
  const waiting = (text: string) => principal.getByRole('article', { name: text, exact: true })
  // Takes the place of the imported `approve` within this test, and only finds the button without
  // pressing it.
  const approve = (text: string) => waiting(text).getByRole('button', { name: 'Approve as Super Approver' })
  await approve('One').scrollIntoViewIfNeeded()
  // The place is kept as coordinates. A click through the locator would look the button up again,
  // but the test is about a mouse that rests while the list moves beneath it.
  const { x, y } = (await approve('One').boundingBox())!
  await principal.mouse.move(x + 5, y + 5)
  const first = [...colleague.documents.values()].find(each => each.comment === 'One')!
  // A colleague approves 'One' meanwhile, so its card leaves the principal's list without any act
  // of hers.
  await colleague.call('addMessages', first._id, new Date())
  await waiting('One').waitFor({ state: 'detached' })
  await principal.mouse.click(x + 5, y + 5)
  // That nothing happens can't be waited for, so a wrong approval gets a second to show itself
  // before the count.
  await principal.waitForTimeout(1000)
  expect(await waiting('Two').count()).toBe(1)

  // Nor does the second press of somebody who didn't see the answer to the first.
  await approve('Two').scrollIntoViewIfNeeded()
  // Measured anew, as the card may have moved since. The first press here is a proper one and has
  // to approve 'Two'; the second, at the same spot, must leave 'Three' alone.
  const next = (await approve('Two').boundingBox())!
  await principal.mouse.click(next.x + 5, next.y + 5)
  await waiting('Two').waitFor({ state: 'detached' })
  await principal.mouse.click(next.x + 5, next.y + 5)
  await principal.waitForTimeout(1000)
  expect(await waiting('Three').count()).toBe(1)
  for (const each of [colleague, parent]) each.close()
})
