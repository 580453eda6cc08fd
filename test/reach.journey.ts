/*
 * Checks who reaches a child's record and who may change it: which child a notice opens, how
 * changed contacts wait for the office, and how access by a code begins and ends. Pages of the
 * family and of the office are open side by side, so that what one side does is awaited on the
 * other. Direct clients prepare the data, and the codes are read from the messages that
 * `school.sentTo` returns.
 */
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { button, press, read, sees, told } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

/**
 * The first two are children of `parent`; the third is the one to whose record `join` lets new
 * users in.
 */
const [ishaan, diya, other] = ['GRN-S1001', 'GRN-S1002', 'GRN-S1021']
const fiveA = `GRN-${sampleYear().year}-5-A`

test('a notice for a class with two children of a family asks for which of them it opens', async () => {
  const office = await connectTo(school, 'principal')
  // Ishaan is in this class already. With Diya in it too, the class alone no longer tells which
  // child is meant.
  await office.call('stdAddGroup', { idSelected: diya, groupsName: fiveA })
  const parent = await visit('parent', phone, `/clsHomeWorkStdList?class=${fiveA}`)
  await sees(parent, 'For which of your children?')
  await press(parent, /Diya/)
  await parent.locator('[data-screen=clsHomeWorkStdList]').getByText('Diya Krishnan · 5 A').waitFor()
  // The choice has to outlast a reload, without the question coming up again.
  await parent.reload()
  await parent.locator('[data-screen=clsHomeWorkStdList]').getByText('Diya Krishnan · 5 A').waitFor()
})

test('what a father changes of the mother’s contact waits for the office, which declines it, and confirms the next one', async () => {
  const office = await connectTo(school, 'principal')
  await office.write('school', { update: 'GRN', change: { set: { optSklPStudentInfo: true } } })
  const parent = await visit('parent', phone, `/stdInfo?student=${ishaan}`)
  const family = await connectTo(school, 'parent')
  await family.subscribe('studentone', ishaan)
  const { contact } = family.documents.get(`student ${ishaan}`) as unknown as { contact: { name: string }[] }
  // The list is replaced as a whole, so sending one entry also takes off the other contacts, as
  // the office gets to read below.
  const changed = [{ ...contact[0]!, name: 'Deepa Krishnan' }]
  // An empty answer means only that the change was accepted, not that it is in force: it waits for
  // the office.
  expect(await family.write('student', { update: ishaan, change: { set: { contact: changed } } })).toEqual({})
  await sees(parent, 'They stay as they are until the school’s office confirms it')

  // Whoever has mistyped goes on with what waits.
  const form = await visit('parent', phone, `/stdInfoUpd?student=${ishaan}`)
  const name = form.getByLabel('Name', { exact: true }).first()
  // The form starts from the waiting change, not from the contacts still in force, so a slip can
  // be corrected without typing everything again.
  await expect.poll(() => name.inputValue()).toBe('Deepa Krishnan')
  await name.fill('Deepa K.')
  await press(form, 'Update')
  await told(form, 'Student has been updated')
  await sees(parent, /→ Deepa K\./)

  const principal = await visit('principal', desk, '/dash1')
  await principal.getByRole('link', { name: /contacts of Ishaan Krishnan.* → Deepa K\./ }).click()
  await sees(principal, /Deepa Krishnan, Mother, \d+: taken off/)
  await press(principal, 'Decline')
  await press(principal, 'Yes')
  await told(principal, 'The contacts stay as they are.')
  // Declining brings back nothing, as the record has not been touched: the father's entry is still
  // there under his own name.
  await principal.getByRole('region', { name: 'Mohan Krishnan' }).waitFor()
  expect(await button(principal, 'Confirm').count()).toBe(0)

  const again = await visit('parent', phone, `/stdInfoUpd?student=${ishaan}`)
  await again
    .getByLabel(/^Mobile No/)
    .first()
    .fill('5550090909')
  await press(again, 'Update')
  // The office's page is still open from before, so the button has to appear there without a
  // reload.
  await press(principal, 'Confirm')
  await press(principal, 'Yes')
  // With the `m` flag, `^` and `$` match at the line ends, so the sibling's line is found among
  // others in the question.
  await sees(principal, /^Diya Krishnan: .* → .*5550090909/m)
  await principal.getByLabel('It has changed, and changes there too.').check()
  await press(principal, 'OK')
  await told(principal, 'The contacts are changed.')
  await button(principal, 'Confirm').waitFor({ state: 'detached' })
  await principal.getByRole('link', { name: 'Call 5550090909' }).waitFor()
  // The tick has carried the number over to the sibling, so it must stand in her record too.
  await open(principal, `/stdInfo?student=${diya}`)
  await principal.getByRole('link', { name: 'Call 5550090909' }).waitFor()
})

/** Gets the access to the child by a code that goes to an address of the contacts. */
async function join(username: string, emailCheck: string, contact: object[]) {
  // The second client belongs to nobody until it signs up.
  const [office, person] = [await connectTo(school, 'principal'), await connectTo(school)]
  // Replaces all contacts of the child, so the address that is asked with next is surely among
  // them.
  await office.write('student', { update: other, change: { set: { contact } } })
  await person.call('signUp', { username, password: 'orbilane' })
  const asked = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }
  // Access takes two calls: this one has a code sent to the address, and the next hands the code
  // in.
  await person.call('accessOne', { ...asked, optionType: 'opt2', accessType: 'opt1', emailCheck })
  // The first element, the whole match, is skipped. “code is AB12.” gives `AB12`, without the full
  // stop.
  const [, accessCode] = school.sentTo(emailCheck)[0]!.body.match(/code is (\S+)\./)!
  expect(await person.call('accessOne', { ...asked, optionType: 'opt1', accessCode })).toHaveProperty('result')
  return person
}

test('the office sees on the child’s page whom a wrong address has let in, and ends the access of a parent', async () => {
  // The address stands with Usha, so the office will find this user in her place, whoever it
  // really is.
  const stranger = await join('stranger', 'slip@home.example', [
    { name: 'Usha', mailID: 'slip@home.example' },
    { name: 'Mohan', mailID: 'mohan@home.example' },
  ])

  const page = await visit('principal', desk, `/stdInfo?student=${other}`)
  const usha = page.getByRole('region', { name: 'Usha' })
  await button(usha, 'stranger').waitFor()
  await press(usha, 'End access')
  await press(page.getByRole('dialog'), 'End access')
  await told(page, 'The access of Usha has ended.')
  await usha.getByText('Access has ended').waitFor()
  // Asks the service itself, as a changed page would not prove that the record is closed to this
  // user.
  expect(await stranger.subscribe('studentone', other)).toBe(false)
  await press(usha, 'Give access again')
  await press(page, 'Yes, do it!')
  await button(usha, 'End access').waitFor()
  // The same connection gets in again without a new code.
  expect(await stranger.subscribe('studentone', other)).toBe(true)
})

test('a father shows by a code who he is where both parents have one address, and a guardian in his place isn’t him', async () => {
  const mailID = 'both@home.example'
  // The code went to an address that both entries have, so it can't tell which parent has signed
  // up.
  await join('mohan.rao', mailID, [
    { name: 'Usha Rao', mailID },
    { name: 'Mohan Rao', mailID, mobileNo: '9848022351' },
  ])
  const father = await visit('mohan.rao', phone)
  await press(father, 'Send me a code')
  await father.getByRole('radio', { name: '9848022351 (Mohan Rao)' }).check()
  await press(father, 'OK')
  await read(father, 'please check your mobile or mail')
  // He may have left the page for his messages.
  await father.reload()
  await press(father, 'Enter the code')
  // This second code goes to the mobile number, which only one of the two entries has.
  const [, code] = school.sentTo('9848022351')[0]!.body.match(/code is (\S+)\./)!
  await father.getByRole('dialog').getByRole('textbox').fill(code!)
  await press(father, 'OK')
  await button(father, 'Enter the code').waitFor({ state: 'detached' })

  const page = await visit('principal', desk, `/stdInfoUpd?student=${other}`)
  // Index 1 is the second contact, Mohan Rao. Changing the name alone leaves open whether it is a
  // correction or another person.
  await page.getByLabel('Name', { exact: true }).nth(1).fill('Kamala Devi')
  // The user is still tied to this entry before the update, which is why the office has to be
  // asked.
  expect(await page.getByRole('checkbox', { name: 'mohan.rao' }).isChecked()).toBe(true)
  await press(page, 'Update')
  await page.getByRole('radio', { name: /Somebody else is in that place now/ }).check()
  await press(page, 'OK')
  await page.getByRole('region', { name: 'Kamala Devi' }).waitFor()
  // The user is detached from the entry but not forgotten: the office is asked whose it is now.
  await sees(page, 'Who uses mohan.rao?')
  expect(await button(page.getByRole('region', { name: 'Kamala Devi' }), 'mohan.rao').count()).toBe(0)
})
