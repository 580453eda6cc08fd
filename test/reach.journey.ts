import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { button, press, read, sees, told } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

const [ishaan, diya, stranger] = ['GRN-S1001', 'GRN-S1002', 'GRN-S1021']
const fiveA = `GRN-${sampleYear().year}-5-A`

test('a notice for a class with two children of a family asks for which of them it opens', async () => {
  const office = await connectTo(school, 'principal')
  await office.call('stdAddGroup', { idSelected: diya, groupsName: fiveA })
  const parent = await visit('parent', phone, `/clsHomeWorkStdList?class=${fiveA}`)
  await sees(parent, 'For which of your children?')
  await press(parent, /Diya/)
  await parent.locator('[data-screen=clsHomeWorkStdList]').getByText('Diya Krishnan · 5 A').waitFor()
  await parent.reload()
  await parent.locator('[data-screen=clsHomeWorkStdList]').getByText('Diya Krishnan · 5 A').waitFor()
})

test('a parent confirms the contact that a teacher has entered', async () => {
  const office = await connectTo(school, 'principal')
  await office.write('school', { update: 'GRN', change: { set: { optSklTeachNoInfo: true } } })
  const contact = [{ name: 'Aunt', relation: 'Aunt', mailID: 'aunt@home.example' }]
  const teacher = await connectTo(school, 'teacher')
  expect(await teacher.write('student', { update: ishaan, change: { set: { contact } } })).not.toHaveProperty(
    'error.text',
  )
  const parent = await visit('parent', phone, '/dash1')
  await parent.getByRole('link', { name: /has entered aunt@home.example/ }).click()
  await sees(parent, 'nobody gets access by it')
  await press(parent, 'Confirm')
  await press(parent, 'Yes')
  await told(parent, 'The contact is confirmed.')
  expect(await button(parent, 'Confirm').count()).toBe(0)
})

test('the office ends an access that came by a contact in the wrong record', async () => {
  const [office, mother] = [await connectTo(school, 'principal'), await connectTo(school, 'newcomer')]
  const write = (mailID: string) =>
    office.write('student', { update: stranger, change: { set: { contact: [{ name: 'Mother', mailID }] } } })
  await write('slip@home.example')
  const asked = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }
  await mother.call('accessOne', { ...asked, optionType: 'opt2', accessType: 'opt1', emailCheck: 'slip@home.example' })
  const [, accessCode] = school.sentTo('slip@home.example')[0]!.body.match(/code is (\S+)\./)!
  expect(await mother.call('accessOne', { ...asked, optionType: 'opt1', accessCode })).toHaveProperty('result')
  await write('right@home.example')

  const principal = await visit('principal', desk, '/dash1')
  await principal.getByRole('link', { name: /Does the account newcomer keep its access/ }).click()
  await sees(principal, 'slip@home.example is no longer a contact')
  await press(principal, 'End access')
  await press(principal.getByRole('dialog'), 'End access')
  await read(principal, 'The access has been ended.')
  await sees(principal, 'The account no longer has this access.')
  expect(await mother.subscribe('studentone', stranger)).toBe(false)
})
