/*
 * Checks what the dashboard shows of the day's lessons and of new messages, and what the browser
 * announces. Pages watch while socket clients act as other people, so whatever appears has come to
 * an open page without a reload. The numbers of new messages are those of the sample school, so
 * they depend on what it holds at the start.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { connectTo } from './client.ts'
import { journey, phone } from './school.ts'

const { school, visit } = journey()

test('a teacher sees the lessons of the day, and what is behind one', async () => {
  const page = await visit('teacher')
  const calendar = page.locator('[data-screen=dash1] .card-box', { hasText: 'Calendar!' })
  // Sunday has no lessons to click, so the test steps on to Monday and expects a date one day
  // later.
  const isSunday = dayjs().day() === 0
  if (isSunday) await calendar.getByRole('button', { name: 'Next' }).click()
  await calendar.getByRole('button', { name: '5-A English' }).first().click()
  const detail = page.getByRole('dialog', { name: 'Calendar Event Detail' })
  await detail.getByText(`Start: ${dayjs().add(Number(isSunday), 'day').format('DD-MMM-YY')}`).waitFor()
  await page.keyboard.press('Escape')
  await detail.waitFor({ state: 'detached' })
})

test('a message to a class stands on a parent’s dashboard at once, and on nobody else’s', async () => {
  const parent = await visit('parent', phone, '/dash1')
  const nurse = await visit('nurse')
  const heading = (page: typeof parent) => page.getByRole('heading', { name: /^New Messages/ })
  await heading(parent).getByText('5', { exact: true }).waitFor()
  await heading(nurse).getByText('3', { exact: true }).waitFor()

  const teacher = await connectTo(school, 'teacher')
  // The same teacher may release one waiting message and not the other, which shows that the right
  // depends on the message and not only on the person.
  expect((await teacher.call('addMessages', 'GRN-waiting-4', new Date())).error).toMatchObject({ refused: true })
  expect(await teacher.call('addMessages', 'GRN-waiting-1', new Date())).toEqual({})
  teacher.close()

  const message = parent.getByRole('link', { name: 'Visit to the observatory' })
  await message.waitFor()
  await heading(parent).getByText('6', { exact: true }).waitFor()
  await message.click()
  await parent.waitForURL('**/msglist/One/?id=GRN-waiting-1')
  await parent.goBack()
  // The release raised the count from 5 to 6, and opening the message takes it back to 5.
  await heading(parent).getByText('5', { exact: true }).waitFor()
  expect(await nurse.getByText('Visit to the observatory').count()).toBe(0)
})

test('the browser tells of a reminder and of a message as they come, and of none that waited before', async () => {
  const page = await visit('parent')
  await page.addInitScript(`window.shown = []
    window.Notification = class {
      static permission = 'granted'
      constructor(title, { body }) { shown.push([title, body]) }
    }`)
  await page.reload()
  await page.getByRole('heading', { name: /^New Messages/ }).waitFor()

  const [parent, principal] = await Promise.all([connectTo(school, 'parent'), connectTo(school, 'principal')])
  const dt = dayjs().add(5, 'day')
  const reminder = { schoolId: 'GRN', title: 'Boots', message: 'for the walk', dt: dt.toDate(), mobile: false }
  expect(await parent.call('addNoti', reminder)).toEqual({})
  expect(await principal.call('addMessages', 'GRN-waiting-3', new Date())).toEqual({})
  for (const client of [parent, principal]) client.close()
  // The whole list is compared, so a notification about an older message would fail the test too.
  await expect
    .poll(() => page.evaluate('shown'))
    .toEqual([
      ['Reminder ', expect.stringContaining(`${dt.format('DD-MMM-YY')} : Boots for the walk`)],
      ['Hello ', expect.stringMatching(/^\d\d-\w{3}-\d\d : .+ from .+/)],
    ])
})
