/*
 * Drives the screens for user ids in a browser, as a class teacher, as the school's administrator
 * and as an operator who loads ids from text. What a page reports is mostly checked from another
 * side as well: by a fresh sign-in over `connectTo`, on a page that somebody else has open, or by
 * a subscription that must be turned down. The tests share the one `school` from `journey()`, so
 * an account that one of them deletes or changes is not as it was for those after it.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { choose, press, read, signInFirst, way } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

/**
 * Goes through a dialog of several steps in the order in which the entries are written. Each step
 * is found by its title, so a step that comes up out of turn leaves `fill` waiting until it fails.
 * As the titles are keys, one call can't answer two steps of the same title.
 */
async function answerSteps(page: Page, steps: Record<string, string>) {
  for (const [name, typed] of Object.entries(steps)) {
    await page.getByRole('dialog', { name }).locator('input').fill(typed)
    await press(page, 'Next →')
  }
}

/**
 * Asks the server itself, over a connection of its own, so no page that is signed in is disturbed.
 * `false` stands for any error of the call, not just for a wrong password.
 */
async function signsIn(username: string, password: string) {
  const client = await connectTo(school)
  const { error } = await client.call('signIn', username, password)
  client.close()
  return !error
}

test('a class teacher makes the ids of her class, and a parent signs in with the password shown', async () => {
  const { year } = sampleYear()
  const page = await visit('teacher', phone, `/clsHome/GRN-${year}-5-A`)
  await way(page, '/useridcls').click()
  // The buttons are looked up within this child's region, so those of a classmate can't match.
  const ishaan = page.getByRole('region', { name: 'Ishaan Krishnan - S1001' })
  await ishaan.getByRole('button', { name: 'Create ID' }).click()
  await page.getByRole('radio', { name: 'Student' }).check()
  await press(page, 'Create Id')
  // The first "OK" comes with the repetition still empty and must be turned down. After that only
  // the repetition is filled, so the dialog has to have kept the first entry.
  await page.getByLabel('Password', { exact: true }).fill('his secret')
  await press(page, 'OK')
  await page.getByText('Password do not match').waitFor()
  await page.getByLabel('Repeat password').fill('his secret')
  await press(page, 'OK')
  await page.getByText('GRN-S1001S/his secret').waitFor()
  await press(page, 'OK')

  const card = ishaan.getByRole('article', { name: 'GRN-S1001S' })
  await card.getByRole('button', { name: 'Reset Password' }).click()
  // Names given as plain strings match a part of the title, so "Reset Password for" also finds a
  // title that goes on with the username.
  await answerSteps(page, { 'Reset Password for': 'a new secret', 'Re-enter Password': 'a new secret' })
  await page.getByText('Password reset!').waitFor()
  await press(page, 'OK')
  expect(await signsIn('GRN-S1001S', 'a new secret')).toBe(true)
  await card.getByRole('button', { name: 'Delete' }).click()
  await page
    .getByRole('dialog')
    .last()
    .getByRole('radio', { name: /It was misspelt or is lost/ })
    .check()
  await press(page, 'Yes, delete it!')
  // The card has to go while the message is still open: "OK" is pressed only afterwards.
  await card.waitFor({ state: 'detached' })
  await press(page, 'OK')

  await press(page, 'Create IDs')
  await page.getByRole('radio', { name: 'Parent' }).check()
  await press(page, 'Create Ids')
  const row = page.getByRole('dialog').locator('tbody tr').first()
  // `allTextContents` doesn't wait for anything, so the row must be there before its cells are
  // read.
  await row.waitFor()
  // Nobody can look the passwords up again: only "OK" closes them.
  await page.goBack()
  // Had going back closed the dialog, there would be no cells, and the sign-in below would get
  // `undefined` for both values.
  const [child, username, password] = await row.getByRole('cell').allTextContents()
  const parent = await visit(undefined, phone, '/sign-in')
  await signInFirst(parent, username!, password!)
  // The name comes from the same row as the username, which ties the new id to the right child.
  await parent.locator('[data-screen=schlHome]').getByText(child!).first().waitFor()
})

test('the administrator adds a user, forces a new password, and deletes the user from a report', async () => {
  const page = await visit('principal', desk, '/usersmgmt')
  await press(page, 'Add User')
  // Three characters are too few, and the dialog stays at this step: the next call fills the same
  // input again.
  await answerSteps(page, { 'Create UserId': 'new' })
  await page.getByText('needs at least 5 characters').waitFor()
  // Kept as separate steps, so that a later try can give the password without the address.
  const [address, password] = [{ 'Enter Email': 'clerk@home.example' }, { 'Enter Password': 'a secret' }]
  await answerSteps(page, { 'Create UserId': 'nurse', ...address, ...password })
  await read(page, 'already exists')
  // What was right is still there for another try, and after “Cancel” nothing is there for the next person.
  await press(page, 'Add User')
  // A locator is looked up anew at each use, so this one also serves for the dialog that is opened
  // after "Cancel".
  const name = page.getByRole('dialog', { name: 'Create UserId' }).locator('input')
  expect(await name.inputValue()).toBe('nurse')
  await press(page, 'Cancel')
  await press(page, 'Add User')
  expect(await name.inputValue()).toBe('')
  await answerSteps(page, { 'Create UserId': 'nurse', ...address, ...password })
  await read(page, 'already exists')
  await press(page, 'Add User')
  await answerSteps(page, { 'Create UserId': 'new.clerk' })
  // The address step still holds what was typed before the refusal, so it is passed without
  // filling it. The password is typed again.
  await press(page, 'Next →')
  await answerSteps(page, password)
  await page.getByText('User created!').waitFor()
  await press(page, 'OK')
  await page.getByRole('article', { name: 'new.clerk' }).waitFor()
  await page.getByLabel('Filter Username').fill('new.clerk')
  await page.getByRole('cell', { name: 'new.clerk', exact: true }).waitFor()
  await page.getByLabel('Filter Username').fill('')

  await page.getByLabel('Filter Emp Name').fill('anjali')
  // Listening starts before the press; the other way round the download could begin before anybody
  // waits for it.
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, 'Download')])
  // `trim` takes off a last line break, which `split` would otherwise turn into one more, empty
  // line.
  expect(
    readFileSync(await download.path(), 'utf8')
      .trim()
      .split('\n'),
  ).toHaveLength(2)
  await page.getByRole('cell', { name: 'Anjali Thomas' }).click()
  // Stands for whichever account is open: first nurse, and new.clerk after the sheet was closed
  // with Escape.
  const account = page.locator('[data-screen=schlUserOneNew]')
  await account.getByText('Username: nurse').waitFor()
  await page.keyboard.press('Escape')
  await press(page.getByRole('article', { name: 'new.clerk' }), 'Select')
  // Gives new.clerk the employee who already has nurse. The question at the deletion of nurse
  // further down names new.clerk and depends on this.
  await account.getByLabel('Id of an Employee').check()
  await choose(account, /Employee/, 'Anjali Thomas')
  await press(account, 'Update')
  await page.getByText('Profile has been updated').waitFor()
  await page.keyboard.press('Escape')

  // Signed in before the reset is forced, so the demand for a new password has to reach a page
  // that is already open.
  const nurse = await visit('nurse', phone)
  await press(page, 'Force reset of Password')
  await page.getByPlaceholder('List of Usernames').fill('nurse, new.clerk')
  await press(page, 'OK')
  await nurse.getByText('asks you to choose a new password').waitFor()

  await page.goto(`${school.address}/usremprep`)
  await press(page, 'Run Report')
  await press(page, 'Yes, do it!')
  await page
    .getByRole('row', { name: /^nurse/ })
    .getByRole('button', { name: 'Delete' })
    .click()
  await page.getByRole('radio', { name: /access ends.* But nobody has used new\.clerk yet/ }).waitFor()
  await page.getByRole('radio', { name: /It was misspelt or is lost/ }).check()
  await press(page, 'Yes, delete it!')
  await page.getByRole('button', { name: 'Deleted' }).waitFor()
  // The deletion must reach the open page too, and the sign-in below shows that no new session can
  // be had either.
  await nurse.getByText('Change Password').waitFor({ state: 'detached' })
  expect(await signsIn('nurse', 'orbilane')).toBe(false)
})

test('the office notices the wrong child at the question, and the wrong address in time: nobody keeps what was a slip', async () => {
  const [office, stranger] = [await connectTo(school, 'principal'), await connectTo(school)]
  const page = await visit('principal', desk, '/usersmgmt')
  await page.getByLabel('Filter Username').fill('parent2')
  await page.getByRole('cell', { name: 'parent2', exact: true }).click()
  const account = page.locator('[data-screen=schlUserOneNew]')
  await choose(account, /Children/, 'Kabir Anand')
  await press(account, 'Update')
  await page.getByText('Who of Kabir Anand’s family uses parent2?').waitFor()
  await press(page.getByRole('dialog'), 'Cancel')
  const parent = await connectTo(school, 'parent2')
  // Cancelling the question must leave the account as it was: the child's record stays closed to
  // parent2.
  expect(await parent.subscribe('studentone', 'GRN-S1004')).toBe(false)

  await stranger.call('signUp', { username: 'raj.kumar', email: 'raj@mine.example', password: 'a secret' })
  // The fields that a request has to carry, with fillers. `request` is spread last, so it could
  // replace any of them.
  const ask = (request: object) =>
    stranger.call('accessOne', {
      schoolID: 'GRN',
      creationId: 'x',
      creationBy: 'x',
      creationDate: new Date(),
      ...request,
    })
  for (const path of ['/teacher', '/teacherInfo']) {
    const address = `raj${path.length}@home.example`
    await office.write('teacher', { update: 'GRN-E104', change: { set: { mailID: address } } })
    await ask({ optionType: 'opt2', accessType: 'opt1', emailCheck: address })
    // The last dot belongs to the sentence: from "code is AB12." the group takes "AB12".
    const accessCode = school.sentTo(address)[0]?.body.match(/code is (\S+)\./)?.[1]
    expect(await ask({ optionType: 'opt1', accessCode })).toEqual({ result: 'You have access now' })
    await page.goto(`${school.address}${path}?employee=GRN-E104`)
    if (path === '/teacherInfo') await press(page, 'Edit')
    await page.getByLabel('Mail Id').fill('asha@school.example')
    // The box names who got in and by which address. Clearing it while the address is corrected
    // takes that access back, so the second round starts without any.
    await page.getByRole('checkbox', { name: `raj.kumar, by ${address}` }).uncheck()
    await press(page, 'Update')
    await page.getByText('record has been updated').waitFor()
    expect(await stranger.subscribe('teachers')).toBe(false)
  }
  for (const each of [office, stranger, parent]) each.close()
})

test('the operator loads ids, hears what came of it, and changes a profile', async () => {
  const page = await visit('operator', desk, '/updUserl')
  await press(page, 'Send')
  await page.getByText('Please choose the type.').waitFor()
  await page.getByLabel('Type(C/S)').selectOption('C')
  // One line makes one id: username, address and the code of the school.
  await page.getByLabel('Data to load user id').fill('mini.head, head@mini.example, MINI')
  await page.getByLabel('Password').fill('a secret')
  await press(page, 'Send')
  await page.getByText('User ids created: 1').waitFor()
  expect(await signsIn('mini.head', 'a secret')).toBe(true)

  await page.goto(`${school.address}/adminAuth`)
  await page.getByPlaceholder('userId...').fill('mini.head')
  await press(page, 'Select')
  await page.getByLabel('Full Name').fill('The Head')
  await press(page, 'Send')
  await page.getByText('Profile has been updated').waitFor()
  // Leaving the screen and coming back makes the form show what was stored, not what was typed.
  await open(page, '/')
  await open(page, '/adminAuth')
  expect(await page.getByLabel('Full Name').inputValue()).toBe('The Head')
})
