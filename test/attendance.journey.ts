import { expect, test } from 'vitest'
import { journey, phone } from './school.ts'

const { school, visit } = journey()

test('a parent sees at once what the teacher records, and it outlives a power cut', async () => {
  const teacher = await visit('teacher', phone)
  await teacher.getByRole('link', { name: /^5-A/ }).click()
  await teacher.getByRole('link', { name: 'Take Attendance' }).click()
  const parent = await visit('parent')
  await parent.getByRole('link', { name: /^5-A/ }).click()
  await parent.getByRole('link', { name: 'Take Attendance' }).click()
  await parent.getByText('No Attendance Taken Today').waitFor()

  await teacher.getByRole('button', { name: 'Take Attendance' }).click()
  await teacher.getByLabel('Subject').selectOption('All Day')
  await teacher.getByRole('button', { name: 'Record Attendance' }).click()
  const present = teacher.getByRole('checkbox', { name: /^Present/ })
  await present.first().waitFor()
  const students = await present.count()
  await present.nth(0).uncheck()
  await teacher.getByRole('button', { name: 'Submit' }).click()
  await teacher.getByText('Success').waitFor()

  const entry = parent.getByRole('row', { name: /All Day/ })
  await entry.waitFor()
  expect(await entry.textContent()).toContain(`${students}`)

  await school.kill()
  await parent.getByRole('img', { name: 'No connection' }).waitFor()
  await school.start()
  await teacher.reload()
  await teacher.getByRole('row', { name: /All Day/ }).waitFor()
})
