import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { formatDay, today } from '../contract/days.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { button, press, read, told, write } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

async function choose(within: Page | Locator, label: string | RegExp, typed: string) {
  const input = within.getByRole('combobox', { name: label }).last()
  await input.fill(typed)
  await within.getByRole('listbox').getByRole('option').first().click()
  await input.blur()
}

async function classIdOf(name: string) {
  const principal = await connectTo(school, 'principal')
  await principal.subscribe('classes1')
  principal.close()
  return [...principal.documents.keys()].find(key => key.endsWith(`-${name}`))!.replace('classyear ', '')
}

test('the office creates a class, promotes students into it and staffs it; the family and the teacher get it', async () => {
  const page = await visit('principal', desk, '/classupdate')
  const dialog = page.getByRole('dialog')
  const running = sampleYear().year
  const year = String(Number(running) + 1)
  await press(page, 'Add Group')
  await dialog.getByLabel('Type of Class/Group').selectOption('Main')
  await dialog.getByLabel('Class Code').fill('6 C')
  expect(await dialog.getByLabel('Academic Year').inputValue()).toBe(running)
  await dialog.getByLabel('Academic Year').selectOption(year)
  await press(page, 'Insert')
  await told(page, 'Class cannot have spaces!')
  await dialog.getByLabel('Class Code').fill('6')
  await dialog.getByLabel('Section').fill('C')
  await dialog.getByLabel('Class Description').fill('Sixth')
  await press(page, 'Insert')
  await told(page, 'Class inserted')
  await press(page, 'Close')

  await choose(page, 'Class/Group', 'Class 5 A')
  await press(page, 'Promote Students')
  await dialog.getByLabel('Select all Students').check()
  await choose(dialog, 'Promote to Class', `${year}-6-C`)
  await press(dialog, 'Add')
  await told(page, 'students promoted to 6-C')

  await choose(page, 'Class/Group', 'Sixth')
  await press(page, 'Add to Class Teachers')
  await choose(page, 'Teacher ID', 'Asha Sundaram')
  await page.getByLabel('Role').selectOption('Class Teacher')
  await press(page, 'Save')
  await told(page, 'updated')
  await page.getByText('Choose a class or group').waitFor()

  for (const [person, list] of Object.entries({ parent: 'classlistKey', teacher: 'classtlistKey' })) {
    const client = await connectTo(school, person)
    await expect
      .poll(() => client.documents.get(`usrrole role-${person}`))
      .toMatchObject({ alist: { addInfo: { [list]: expect.arrayContaining([`GRN-${year}-6-C`]) } } })
    client.close()
  }
})

test('a class teacher keeps students, terms and switches of the class', async () => {
  const page = await visit('teacher', phone, `/clsHome/${await classIdOf('5-A')}`)
  await page.locator('[data-screen=clsHome]').waitFor()
  await open(page, '/class1main')
  await press(page, 'Add Student to group')
  await choose(page.getByRole('dialog'), 'Select Students to Add', 'Rohan Krishnan')
  await press(page, 'Insert')
  await told(page, 'Rohan Krishnan is in 8-A.')
  const office = await connectTo(school, 'principal')
  for (const [idSelected, name] of Object.entries({ 'GRN-S1002': '2-A', 'GRN-S1003': '8-A' }))
    await office.call('stdRemoveGroup', { idSelected, groupsName: await classIdOf(name) })
  await press(page, 'Insert')
  await told(page, 'Updated.')
  await press(page, 'Close')
  await press(page, 'Remove Rohan Krishnan')
  await press(page, 'Yes, remove!')
  await read(page, 'Removed this student from this class.')
  await page.getByText('Rohan Krishnan').waitFor({ state: 'detached' })

  // Somebody joins and somebody is removed while the list is being edited.
  await page.getByRole('link', { name: 'Use Form to update' }).click()
  await page.getByRole('button', { name: /Ishaan Krishnan/ }).click()
  await page.getByLabel('Student RollNo').fill('99')
  const joining = { schoolID: 'GRN', class1: await classIdOf('5-A'), studentID: ['GRN-S1002'] }
  await office.call('insertStudentToClass', joining)
  await office.call('stdRemoveGroup', { idSelected: 'GRN-S1004', groupsName: joining.class1 })
  // A switch that was never set is on, and can be set.
  await office.write('classyear', { update: joining.class1, change: { unset: ['optClsHomework'] } })
  office.close()
  await press(page, 'Save')
  await told(page, 'Update done')
  await page.getByRole('link', { name: 'Back to the list' }).click()
  await page.getByRole('row', { name: /Roll No 99 .*Ishaan Krishnan/ }).waitFor()
  await button(page, 'Remove Diya Krishnan').waitFor()
  await page
    .getByRole('row', { name: /Kabir Anand/ })
    .getByText(formatDay(today()))
    .waitFor()
  // He stays listed for the days before. That he was never there is the office's to say, since he owes something for them.
  await press(page, 'Remove Kabir Anand')
  await press(page, 'Was never there')
  await read(page, 'Please ask the office.')

  await open(page, '/class7')
  await page.getByRole('link', { name: 'Use Form to update' }).click()
  await page.getByRole('button', { name: /^UT1/ }).click()
  await page.getByLabel('% For Final Calculation').fill('101')
  await page.keyboard.press('Enter')
  await told(page, 'must be at most 100')
  await page.getByLabel('% For Final Calculation').fill('15')
  await press(page, 'Save')
  await told(page, 'Update done')
  await page.getByRole('link', { name: 'Back to the list' }).click()
  await page.getByRole('row', { name: 'UT1 Unit Test 1 15' }).waitFor()

  await open(page, '/classOptions')
  const no = page.getByRole('group', { name: 'Will Class have homework' }).getByLabel('No')
  await no.check()
  await press(page, 'Save')
  await told(page, 'Update done')
  await page.reload()
  await expect.poll(() => no.isChecked()).toBe(true)
})

test('saving a bus route sorts its stops and leaves every rider at his', async () => {
  const id = await classIdOf('Route1')
  const principal = await connectTo(school, 'principal')
  await principal.subscribe('classesone', id)
  const route = () => principal.documents.get(`classyear ${id}`) as { studentList: object[]; busStop: object[] }
  const before = route()
  const page = await visit('principal', desk, `/classUpdateDirect/${id}`)
  await page.getByRole('button', { name: /^Lake Gate/ }).click()
  await page.getByLabel('Stop Number').fill('9')
  await page.getByRole('button', { name: /Diya Krishnan/ }).click()
  await page.getByLabel('Sub/Fee Group').fill('BUS')
  await press(page, 'Save')
  await press(page.getByRole('dialog', { name: 'This is what it does' }), 'Store')
  await page.waitForURL('**/gpsaAdmin')
  const [[first, ...stops], [diya, ...riders]] = [before.busStop, before.studentList]
  await expect.poll(route).toMatchObject({
    busStop: [...stops, { ...first, stopNum: 9 }],
    studentList: [{ ...diya, feeId: 'BUS' }, ...riders],
  })
  principal.close()
})

test('a parent enrols a child at once, or asks the office', async () => {
  const principal = await connectTo(school, 'principal')
  const [garden, football] = [await classIdOf('Garden'), await classIdOf('Football')]
  // Whether the sample has her in these is a matter of chance.
  for (const id of [garden, football]) await principal.call('removeStd', 'GRN-S1001', 'S1001', id, 'remove', 'GRN')
  principal.close()

  const page = await visit('parent', phone, '/enrollreq')
  async function enrol(confirm: string, said: string) {
    await page.getByLabel('Student', { exact: true }).selectOption('GRN-S1001')
    await press(page, 'Enroll')
    await press(page, confirm)
    await read(page, said)
  }
  await page.getByRole('link', { name: /^Garden/ }).click()
  await enrol('Ok, Enroll!', 'Enrollment success, please pay fees!')
  await enrol('Ok, Enroll!', 'Already enrolled in the class/group')
  await open(page, `/enrollreqOne/${football}`)
  await enrol('Ok,Enroll!', 'Request sent for Enrollment!')
})

test('a student asks for a place, and a teacher for a pupil', async () => {
  const address = `/enrollreqOne/${await classIdOf('Robotics')}`
  const student = await visit('student', phone, address)
  await press(student, 'Enroll')
  await press(student, 'Ok,Enroll!')
  await read(student, 'Request sent for Enrollment!')

  // Whoever approves all messages is no administrator by that.
  const office = await connectTo(school, 'principal')
  const tailor = { userId: 'user-tailor', schoolId: 'GRN', oDate: new Date(), employee: true, employeeId: 'E131' }
  await office.call('users.roleUpdate', { ...tailor, tailor: true, superApprover: true }, undefined, undefined, [])
  office.close()
  const asked = 'Request sent for Enrollment!'
  for (const [who, id, said] of [
    ['teacher', 'S0', 'no active student S0'],
    ['teacher', 'S1137', asked],
    ['tailor', 'S1138', asked],
  ] as const) {
    const page = await visit(who, desk, address)
    await press(page, 'Enroll')
    await page.getByPlaceholder('Enter Student ID').fill(id)
    await press(page, 'Ok,Enroll!')
    await read(page, said)
  }
})

test('the office keeps options, gateway and newsletters, and is shown no secret', async () => {
  const page = await visit('principal', desk, '/school11')
  const year = page.getByLabel('Current academic year')
  const next = Number(sampleYear().year) + 1
  await year.fill(`${next}`)
  await press(page, 'Update')
  await page
    .getByRole('dialog', { name: `The school year ${next}` })
    .getByText(/^Bus routes .*: Route1/)
    .waitFor()
  await press(page, 'Cancel')
  await year.fill(sampleYear().year)

  await page.getByRole('tab', { name: 'Fees' }).click()
  expect(await page.getByLabel('Gateway Key Parms').inputValue()).toBe('')
  await page.getByLabel('Gateway Name').selectOption('BILLDESK')
  await page.getByLabel('Allow part payments').uncheck()
  await press(page, 'Update')
  await told(page, 'Record updated')

  await open(page, '/smsParams')
  await press(page, 'Change SMS configuration')
  await page.getByLabel('SMS Type').selectOption('Type 2')
  await press(page, 'Update')
  await told(page, 'Updated.')
  await press(page, 'Close')
  await page.getByText(/send\*+message\*+99999;9999;\*+/).waitFor()
  expect(await page.content()).not.toContain('sample-sms-key')

  // Who writes January's newsletter over December's has yet to put December's away.
  await open(page, '/school3')
  await write(page, 'Message for mail and webapp', 'Happy New Year')
  await press(page, 'Archive Current')
  await page.getByRole('dialog').getByRole('textbox').fill('Winter')
  await page.keyboard.press('Enter')
  await read(page, 'Newsletter Archived.')
  await page.getByRole('article', { name: 'Winter' }).getByRole('button', { name: 'View' }).click()
  await page.getByRole('dialog').getByText('News from Green Valley').waitFor()
  await press(page, 'Close')
  await page.getByRole('textbox').getByText('Happy New Year').waitFor()
})

test('the operator starts a job, and gives a school its first switches', async () => {
  const page = await visit('operator', desk, '/adminDash')
  await press(page, 'Clean Access Code')
  await told(page, 'Submitted cleanAccessCode job!')
  await press(page, 'Options School')
  await page.getByLabel('Select School').selectOption('OWN')
  await page.getByRole('dialog').getByRole('checkbox').first().uncheck()
  await press(page, 'Update')
  await told(page, 'Updated.')
  expect(await page.getByRole('dialog').getByRole('checkbox', { checked: false }).count()).toBe(1)
})
