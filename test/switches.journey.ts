import { expect, test } from 'vitest'
import { press, sees, tab } from './hands.ts'
import { journey, open, phone } from './school.ts'

const { visit } = journey()

test('what the school switches off leaves a student’s home, and the page that she has open', async () => {
  const [student, principal] = await Promise.all([visit('student', phone), visit('principal', undefined, '/school11')])
  const tile = student.getByRole('link', { name: /^Attendance/ })
  const address = await tile.getAttribute('href')
  await tile.click()
  await student.locator('[data-screen=stdAttendence]').waitFor()

  await tab(principal, 'Families')
  await principal.getByLabel('Their attendance').uncheck()
  await press(principal, 'Update')
  await sees(student, 'This is switched off at your school.')
  await student.locator('[data-screen=schlHome]').waitFor()
  expect(await tile.count()).toBe(0)
  await open(student, address!)
  await sees(student, 'This is switched off at your school.')
  expect(await student.locator('[data-screen=stdAttendence]').count()).toBe(0)
})
