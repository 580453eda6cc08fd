/*
 * Follows messages, likes and comments between an open feed and the school, including what happens
 * when the server goes away in between. Browser pages show what people see, and socket clients
 * publish, look into the stored records or send requests that the pages would not offer. A comment
 * becomes visible to others only after it is published, so several tests go through approval
 * first.
 */
import { expect, test } from 'vitest'
import { connectTo } from './client.ts'
import { approve, card, press, sees } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

test('a message reaches an open feed, and what the parent does with it reaches the school at once', async () => {
  const [teacher, parent, principal] = await Promise.all([
    visit('teacher', desk, '/msglist/Clear'),
    visit('parent', phone, '/msglist/Clear'),
    connectTo(school, 'principal'),
  ])
  await card(parent, 'Annual day rehearsals').waitFor()
  // Waiting and released messages come by different subscriptions, and `known` needs both to
  // follow one message across its release.
  await Promise.all([principal.subscribe('messagesApproveNew'), principal.subscribe('messages', { limit: 5 })])
  // A comment is matched by its own text before the subject is looked at, so a search for a
  // subject doesn't find a comment written under it.
  const known = (text: string) =>
    [...principal.documents.values()].find(({ msgSubject, comment }) => (comment ?? msgSubject) === text)
  const publish = async (text: string) =>
    expect(await principal.call('addMessages', known(text)?._id, new Date())).toEqual({ result: undefined })

  const subject = 'Visit to the observatory'
  await publish(subject)
  const [read, told] = [card(parent, subject), card(teacher, subject)]
  await read.getByText('New', { exact: true }).waitFor()
  // Nobody clicks anything for this: having the message on the parent's screen is enough to be
  // listed as a reader, though it may take some seconds.
  await expect.poll(() => known(subject)?.readl, { timeout: 10_000 }).toEqual([expect.stringMatching('Deepa Krishnan')])
  await read.getByRole('button', { name: 'Like' }).click()
  await told.getByRole('button', { name: 'Like 1' }).waitFor()

  const question = 'May I come along?'
  await read.getByLabel('Write Comment').fill(question)
  await parent.keyboard.press('Enter')
  await parent.getByText('Your comment has been posted for moderator review').waitFor()
  await read.getByText('Waits for approval').waitFor()
  // Checked while the comment waits, when only its writer may see it.
  expect(await told.getByText(question).count()).toBe(0)
  await publish(question)
  await told.getByText(question).waitFor()
  await read.getByText('Waits for approval').waitFor({ state: 'detached' })
  principal.close()
})

test('a like and a comment that the school never got reach it once it is back', async () => {
  const student = await visit('student', phone, '/msglistclsMain/Clear')
  const leaf = card(student, 'Bring a leaf')
  const like = leaf.getByRole('button', { name: 'Like' })
  await like.waitFor()
  const box = leaf.getByLabel('Write Comment')
  school.pause()
  await like.click()
  // The school is paused, so the button must show the like before any answer has come.
  await expect.poll(() => like.getAttribute('aria-pressed')).toBe('true')
  await box.fill('I found a red one')
  await box.press('Enter')
  await leaf.locator('[aria-busy=true]').waitFor()
  // The like and the comment are still unanswered when the server dies. Nothing is pressed again
  // after the restart, so the page itself has to send them once more.
  await school.kill()
  await student.getByText('goes on by itself').waitFor()
  await school.start()
  await student.getByText('Your comment has been posted for moderator review').waitFor()
  await leaf.getByText('I found a red one').waitFor()
  expect(await like.getAttribute('aria-pressed')).toBe('true')
})

test('no reminder is proposed for a time that has passed', async () => {
  const parent = await visit('parent', phone, '/msglist/Clear')
  await press(card(parent, 'School closes at noon on Friday.'), 'Remind')
  const date = parent.getByRole('dialog', { name: 'Set Notification' }).getByLabel('Reminder Date')
  // The message is about a time that may be past, and then the date is left for the parent to fill
  // in.
  expect(await date.inputValue()).toBe('')
})

test('nobody acts for others, or on messages that are not theirs', async () => {
  const [parent, driver, approver] = await Promise.all(
    ['parent', 'driver', 'principal'].map(person => connectTo(school, person)),
  )
  await parent!.subscribe('messages', { limit: 100 })
  await approver!.subscribe('messagesApproveNew')
  const leaf = [...parent!.documents.values()].find(({ msgSubject }) => msgSubject === 'Bring a leaf')!
  const refused = { error: { text: expect.any(String) } }
  // Each call names a user who would be allowed to do it, the writer or the parent, so the server
  // has to go by who is signed in and not by `userl`.
  expect(await parent!.call('msgdel1', { id: leaf._id, userl: leaf.creationId })).toMatchObject(refused)
  expect(await driver!.call('addLikes', { id: leaf._id, userl: 'user-parent' })).toMatchObject(refused)

  // Copies a real message but claims another writer. The record that reaches the approver must
  // carry the name of the parent who is signed in.
  const forged = { ...leaf, _id: undefined, parent: leaf._id, comment: 'No leaf needed', creationBy: 'Asha Sundaram' }
  await parent!.call('addComment', forged)
  const waiting = () => [...approver!.documents.values()].find(({ comment }) => comment === forged.comment)
  await expect
    .poll(waiting)
    .toMatchObject({ creationBy: 'Deepa Krishnan', appr: expect.stringMatching(/^GRN-\d+-5-A$/) })
  for (const each of [parent, driver, approver]) each!.close()
})

test('a comment on the wrong message can be deleted by its writer', async () => {
  const parent = await visit('parent', phone, '/msglist/1')
  const message = parent.getByRole('article').first()
  await press(message, 'Post Comment')
  const dialog = parent.getByRole('dialog', { name: 'Post Comment' })
  await dialog.getByRole('textbox').fill('Which stop?')
  await press(dialog, 'Post!')
  await sees(message, 'Waits for approval')
  const principal = await visit('principal', phone, '/approveMsg')
  const waiting = principal.getByRole('article').filter({ hasText: 'Which stop?' })
  await approve(waiting, 'Super')
  // The comment has to be approved first, so that what is deleted below is a published comment and
  // not a waiting one.
  await waiting.waitFor({ state: 'detached' })
  await message.getByText('Waits for approval').waitFor({ state: 'detached' })
  const comment = message.getByRole('listitem').filter({ hasText: 'Which stop?' })
  await press(comment, 'Delete comment')
  // The question repeats the comment's text, so its writer can see that it is the right one.
  await sees(parent.getByRole('dialog'), /Which stop\?/)
  await press(parent, 'Yes, delete it!')
  await sees(parent, 'Comment has been deleted.')
  await comment.waitFor({ state: 'detached' })
})
