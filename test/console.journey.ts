/*
 * Follows one school from its creation to its deletion, with the operator on one page and the new
 * school's admin on another. The admin gets in by the link from the mail, and then stays signed in
 * while the operator changes options and deletes the school, so each change must reach an open
 * page.
 */
import { expect, test } from 'vitest'
import { today } from '../contract/days.ts'
import { journey } from './school.ts'

const { school, visit } = journey()

test('the operator opens a school, decides what it shows, and closes it', async () => {
  const operator = await visit('operator', undefined, '/msadm')
  // Takes the last button of that name in the page, because a dialog and the page behind it can
  // both have one.
  const press = (name: string) => operator.getByRole('button', { name, exact: true }).last().click()
  await press('Add School')
  await operator.getByLabel('School ID').fill('hill-1')
  await operator.getByLabel('School Name').fill('Hill Side')
  await operator.getByLabel('Admin Name').fill('Ila Roy')
  // The second address has no dot after the @, so the list is refused although its first address
  // is complete. The ID, with its hyphen, is complained about before that.
  await operator.getByLabel('Admin email').fill('ila@hill.example, om@hill')
  await operator.getByLabel('Start Academic year').fill(today().slice(0, 4))
  await press('Insert')
  await operator.getByText('This takes 2 to 10 letters and digits').waitFor()
  await operator.getByLabel('School ID').fill('hill')
  await press('Insert')
  await operator.getByText('must be an e-mail address', { exact: true }).waitFor()
  await operator.getByLabel('Admin email').fill('ila@hill.example, om@hill.example')
  await press('Insert')
  await operator.getByText(/HILLAdmin will be/).waitFor()
  await press('Close')

  // The link in the mail is absolute, and `visit` takes a path, so the school's address is cut
  // off.
  const [link] = school.sentTo('ila@hill.example')[0]!.body.match(/http\S+/)!
  const admin = await visit(undefined, undefined, link.replace(school.address, ''))
  await admin.getByLabel('New Password', { exact: true }).fill('a new start')
  await admin.getByLabel('New Password (again)').fill('a new start')
  await admin.getByRole('button', { name: 'Set New Password' }).click()
  await admin.getByText('Ila Roy').waitFor()
  await admin.locator('[data-screen=schlHome] header').getByText('Hill Side').waitFor()
  await admin.goto(`${school.address}/mgroup?class=HILL-1`)
  const tile = admin.getByRole('link', { name: /^Class Marks Analytics/ })
  await tile.waitFor()

  await press('Options of HILL')
  await operator.getByLabel('Class Marks Analytics').uncheck()
  await operator.getByLabel('Student list for all employees').uncheck()
  await press('Update')
  // Nothing is reloaded here: the tile has to leave the admin's page by itself, while Results
  // Entry stays.
  await tile.waitFor({ state: 'detached' })
  expect(await admin.getByRole('link', { name: /^Results Entry/ }).count()).toBe(1)

  await press('Close')
  await press('Delete HILL')
  await press('Yes, delete it!')
  await operator.getByText('School has been deleted.').waitFor()
  expect(await operator.getByRole('region', { name: 'HILL' }).count()).toBe(0)
  await admin.getByRole('button', { name: 'Sign In' }).waitFor()
})
