import { expect, test } from 'vitest'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

test('the principal sees at once what the teacher records, and it outlives a power cut', async () => {
  const teacher = await visit('teacher', phone)
  await teacher.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  await teacher.waitForURL('**/clsHome/*')
  const principal = await visit('principal', desk, new URL(teacher.url()).pathname)
  await teacher.getByRole('link', { name: 'Take Attendance' }).click()
  await principal.getByRole('link', { name: 'Take Attendance' }).click()
  await principal.getByText('No Attendance Taken Today').waitFor()

  await teacher.getByRole('button', { name: 'Take Attendance' }).click()
  await teacher.getByLabel('Subject').selectOption('All Day')
  await teacher.getByRole('button', { name: 'Record Attendance' }).click()
  const present = teacher.getByRole('checkbox', { name: /^Present/ })
  await present.first().waitFor()
  await present.nth(0).uncheck()
  const absences = async () => `${await teacher.getByRole('checkbox', { name: /^Present/, checked: false }).count()}`
  const recorded = await absences()
  await teacher.getByRole('button', { name: 'Submit' }).click()
  await teacher.getByText('Success').waitFor()

  const seen = principal
    .getByRole('row', { name: /All Day/ })
    .getByRole('cell')
    .nth(4)
  await expect.poll(() => seen.textContent()).toMatch(new RegExp(`${recorded}$`))

  // The power fails while a second sheet is on its way.
  const submit = teacher.getByRole('button', { name: 'Submit' })
  await teacher.getByRole('button', { name: 'Take Attendance' }).click()
  await teacher.getByRole('button', { name: 'Record Attendance' }).click()
  await teacher.getByText('If you submit again, the data will be overwritten').waitFor()
  await present.nth(1).uncheck()
  school.pause()
  await submit.click()
  await school.kill()
  await teacher.getByText('The connection broke before the school answered').waitFor()
  await principal.getByRole('img', { name: 'No connection' }).waitFor()

  await school.start()
  await principal.getByRole('img', { name: 'No connection' }).waitFor({ state: 'detached' })
  const again = await absences()
  expect(again).not.toBe(recorded)
  await submit.click()
  await expect.poll(() => seen.textContent()).toMatch(new RegExp(`${again}$`))
})
