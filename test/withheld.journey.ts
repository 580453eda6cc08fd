/*
 * Visits the school's pages as nurse, teacher and principal and checks which parts of a record
 * each is shown, refused or told are withheld. The starting state is mostly set over direct
 * connections, which is quicker than clicking through pages; what people see is then read from the
 * pages themselves. The steps within a test build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { card, panel, press, read, sees, told } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

const rohan = 'GRN-S1003'
/**
 * Follows the year of the sample data: a year of 2026 gives `GRN-2026-5-A`.
 */
const fiveA = `GRN-${sampleYear().year}-5-A`

test('the nurse finds a student’s sign and the parents’ numbers, and is told what she doesn’t get', async () => {
  const office = await connectTo(school, 'principal')
  // Sets both things the nurse must find below: the mark for special needs on the card and the
  // allergy in the panel.
  await office.write('student', { update: rohan, change: { set: { splAbled: true, allergies: 'Peanuts' } } })
  const page = await visit('nurse', phone, '/schlStudentlist')
  await page.getByRole('searchbox').fill('Rohan Krishnan')
  await card(page, 'Rohan Krishnan').getByRole('img', { name: 'Special needs' }).waitFor()
  await press(card(page, 'Rohan Krishnan'), 'Info')
  // There may be several numbers, and Playwright refuses to wait on a locator that matches more
  // than one element, hence `first`.
  await panel(page)
    .getByRole('link', { name: /^Call / })
    .first()
    .waitFor()
  await sees(panel(page), 'Peanuts')
  await sees(panel(page), 'Withheld')

  // The list has brought a part of the record.
  await open(page, `/stdInfo?student=${rohan}`)
  await sees(page, 'not authorised')
  // The panel has that line too, until it has slid away.
  await expect.poll(() => page.getByText('Allergy Details').count()).toBe(0)
})

test('a student whom the teacher has added opens to her once the office has confirmed it', async () => {
  const joining = { schoolID: 'GRN', class1: fiveA, studentID: [rohan] }
  // The same id with another class at its end, so `GRN-2026-5-A` becomes `GRN-2026-8-A`. The
  // student leaves that class before the teacher adds him to hers.
  const former = { idSelected: rohan, groupsName: fiveA.replace('5-A', '8-A') }
  await (await connectTo(school, 'principal')).call('stdRemoveGroup', former)
  await (await connectTo(school, 'teacher')).call('insertStudentToClass', joining)
  const teacher = await visit('teacher', phone, `/clsHome/${fiveA}`)
  // The next addresses name no class, so the class's own page has to be up before they are opened.
  await teacher.locator('[data-screen=clsHome]').waitFor()
  await open(teacher, '/class1main')
  await sees(teacher, 'Not confirmed')
  await open(teacher, '/clsStudentlist')
  await press(teacher, 'Special Needs')
  await sees(teacher.getByRole('row', { name: /Rohan Krishnan/ }), 'Withheld')

  const office = await visit('principal', desk, `/clsHome/${fiveA}`)
  await office.locator('[data-screen=clsHome]').waitFor()
  await open(office, '/class1main')
  await press(office, 'Confirm')
  await told(office, 'are open to the teachers')
  // The teacher's page has not been reloaded or moved since it said "Withheld", so the
  // confirmation must reach a page that is already open.
  await sees(teacher.getByRole('row', { name: /Rohan Krishnan/ }), 'Peanuts')

  await teacher.keyboard.press('Escape')
  await open(teacher, `/stdHome/${rohan}`)
  await teacher.getByRole('link', { name: 'Student Info' }).click()
  await sees(teacher, 'Peanuts')
  await press(teacher, 'Change Status')
  await press(teacher, 'Yes, Change status to inactive!')
  await read(teacher, 'Status changed to Inactive')
  // She has no page of the child any more, but the class's list.
  await sees(teacher.locator('[data-screen=clsStudentlist]'), 'Super Stars')
})

test('"Update" leaves an administrator who is no employee what he is', async () => {
  const operator = await connectTo(school, 'operator')
  await operator.call('addUsr', { type1: 'C', list: 'first.head,,GRN', passset: 'orbilane' })
  const page = await visit('principal', desk, '/usersmgmt')
  await press(card(page, 'first.head'), 'Select')
  await sees(page, 'Id has Admin Access')
  await press(page, 'Update')
  await told(page, 'Profile has been updated')
  // Signs in only after the update, with the account as "Update" left it. The list of users then
  // has to come with a `result`, which shows that he kept his rights.
  const head = await connectTo(school, 'first.head')
  await head.call('changePassword', 'orbilane', 'her own')
  expect(await head.call('getuserlistp')).toHaveProperty('result')
})
