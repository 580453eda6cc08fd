import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { button, press, sees, told } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

const [ishaan, diya, other] = ['GRN-S1001', 'GRN-S1002', 'GRN-S1021']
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

test('what a father changes of the mother’s contact waits for the office, which declines it', async () => {
  const office = await connectTo(school, 'principal')
  await office.write('school', { update: 'GRN', change: { set: { optSklPStudentInfo: true } } })
  const parent = await visit('parent', phone, `/stdInfo?student=${ishaan}`)
  const family = await connectTo(school, 'parent')
  await family.subscribe('studentone', ishaan)
  const { contact } = family.documents.get(`student ${ishaan}`) as unknown as { contact: { name: string }[] }
  const changed = [{ ...contact[0]!, name: 'Deepa Krishnan' }]
  expect(await family.write('student', { update: ishaan, change: { set: { contact: changed } } })).toEqual({})
  await sees(parent, 'They stay as they are until the school’s office confirms it')

  const principal = await visit('principal', desk, '/dash1')
  await principal.getByRole('link', { name: /Deepa Krishnan wants to change the contacts/ }).click()
  await sees(principal, /Deepa Krishnan, Mother, \d+: taken off/)
  await press(principal, 'Decline')
  await press(principal, 'Yes')
  await told(principal, 'The contacts stay as they are.')
  await principal.getByRole('region', { name: 'Mohan Krishnan' }).waitFor()
  expect(await button(principal, 'Confirm').count()).toBe(0)
})

test('the office sees on the child’s page whom a wrong address has let in, and ends the access of a parent', async () => {
  const [office, stranger] = [await connectTo(school, 'principal'), await connectTo(school, 'newcomer')]
  const contact = [
    { name: 'Usha', mailID: 'slip@home.example' },
    { name: 'Mohan', mailID: 'mohan@home.example' },
  ]
  await office.write('student', { update: other, change: { set: { contact } } })
  const asked = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }
  await stranger.call('accessOne', {
    ...asked,
    optionType: 'opt2',
    accessType: 'opt1',
    emailCheck: 'slip@home.example',
  })
  const [, accessCode] = school.sentTo('slip@home.example')[0]!.body.match(/code is (\S+)\./)!
  expect(await stranger.call('accessOne', { ...asked, optionType: 'opt1', accessCode })).toHaveProperty('result')

  const page = await visit('principal', desk, `/stdInfo?student=${other}`)
  const usha = page.getByRole('region', { name: 'Usha' })
  await button(usha, 'newcomer').waitFor()
  await press(usha, 'End access')
  await press(page.getByRole('dialog'), 'End access')
  await told(page, 'The access of Usha has ended.')
  await usha.getByText('Access has ended').waitFor()
  expect(await stranger.subscribe('studentone', other)).toBe(false)
  await press(usha, 'Give access again')
  await press(page, 'Yes, do it!')
  await button(usha, 'End access').waitFor()
})
