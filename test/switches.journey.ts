/*
 * Plays a school's switches against people who are using the app at the time. In the first two
 * tests a principal turns something off and the pages of a student or parent must give way to a
 * message and the home screen. In the last, the teacher keeps her page and is told that families
 * don't see it. Each test signs its people in by visit, in windows of their own, and lets the
 * saved setting travel through the server.
 */
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { press, sees, tab } from './hands.ts'
import { journey, open, phone } from './school.ts'

const { visit } = journey()

test('what the school switches off leaves a student’s home, and the page that she has open', async () => {
  const [student, principal] = await Promise.all([visit('student', phone), visit('principal', undefined, '/school11')])
  const tile = student.getByRole('link', { name: /^Attendance/ })
  // The address is read while the tile is still there; after the switch-off the tile is gone, and
  // the address is the way left to try the page.
  const address = await tile.getAttribute('href')
  await tile.click()
  await student.locator('[data-screen=stdAttendence]').waitFor()

  await tab(principal, 'Families')
  await principal.getByLabel('Their attendance').uncheck()
  await press(principal, 'Update')
  // Nothing reloads the student's window between the principal's Update and this message, so the
  // change has to reach a page that is already open.
  await sees(student, 'This is switched off at your school.')
  await student.locator('[data-screen=schlHome]').waitFor()
  expect(await tile.count()).toBe(0)
  await open(student, address!)
  await sees(student, 'This is switched off at your school.')
  expect(await student.locator('[data-screen=stdAttendence]').count()).toBe(0)
})

test('what a class has switched off stays closed to whoever follows a link there', async () => {
  const fiveA = `GRN-${sampleYear().year}-5-A`
  const principal = await visit('principal', undefined, `/classOptions?class=${fiveA}`)
  for (const name of [/attendance/i, /resources/i])
    await principal.getByRole('group', { name }).getByLabel('No').check()
  await press(principal, 'Save')
  await sees(principal, 'Success')
  // One address names a student alone, the other a class and a student. The setting of 5 A has to
  // close both, the first by way of the class that the student is in.
  for (const path of ['/stdAttendenceMain?student=GRN-S1001', `/clsResource?class=${fiveA}&student=GRN-S1001`]) {
    const parent = await visit('parent', phone, path)
    await sees(parent, 'This is switched off at your school.')
    await parent.locator('[data-screen=schlHome]').waitFor()
  }
})

test('a teacher who shows report cards reads that the class has them switched off for families', async () => {
  const teacher = await visit('teacher')
  await teacher.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  await press(teacher, 'Group Menu')
  await teacher.getByRole('link', { name: 'Results Entry' }).click()
  await teacher.getByRole('link', { name: 'Open Half-Yearly Report' }).click()
  // The query of the teacher's address goes over unchanged, so that the principal edits the very
  // class whose report is open.
  const principal = await visit('principal', undefined, `/classOptions${new URL(teacher.url()).search}`)
  await principal.getByRole('group', { name: 'Will Student have results recorded' }).getByLabel('No').check()
  await press(principal, 'Save')
  await sees(teacher, 'Families don’t see this while it is switched off for them.')
  await press(teacher, 'Change status of marks loaded - show')
  await press(teacher, 'Yes, change to show!')
  await sees(teacher, /^Marks status changed to Show! Families don’t see this/)
})
