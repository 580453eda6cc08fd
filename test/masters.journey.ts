/*
 * Lets a principal add, change and delete subjects, locations and departments through the dialogs,
 * and compares the messages and the lists that follow. Reloads stand between a change and its
 * proof where the stored record matters and not just what the page remembers. The last tests go
 * round the dialogs and write straight to the server, which has to refuse the same mistakes
 * without their help. The records made on the way stay in the shared school, apart from those a
 * test deletes.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { connectTo } from './client.ts'
import { press, told } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit, workshop } = journey()

/**
 * Looks inside the dialog only, so that a field of the same name on the page behind it can't be
 * meant.
 */
const fill = (page: Page, label: string | RegExp, text: string) => page.getByRole('dialog').getByLabel(label).fill(text)

test('an administrator keeps the subjects: codes are checked, and stay what they are', async () => {
  const page = await visit('principal', phone, '/schoolsubject')
  // The label of a card is its code, which gives a code that is certainly taken. It is tried in
  // small letters below, as case must not make it a new one.
  const taken = await page.getByRole('article').first().getAttribute('aria-label')
  await press(page, 'Add Subject')
  await fill(page, /^Subject$/, 'Astronomy')
  // The dialog stays open throughout, so each code replaces the refused one before it. A lone
  // space counts as empty and a space inside is refused, but those around “ astro ” are dropped
  // and the subject becomes ASTRO.
  for (const [code, said] of [
    [' ', 'Code is mandatory'],
    [taken!.toLowerCase(), 'Code already exists!'],
    ['as tro', 'Code cannot have spaces!'],
    [' astro ', 'Updated.'],
  ] as const) {
    await fill(page, /^Code/, code)
    await press(page, 'Insert')
    await told(page, said)
  }
  expect(await page.getByLabel(/^Code/).inputValue()).toBe('')
  await press(page, 'Close')

  const card = page.getByRole('article', { name: 'ASTRO' })
  await card.getByRole('button', { name: 'Edit' }).click()
  // Even a change of case is refused here, although the same small letters were accepted when the
  // subject was inserted.
  await fill(page, /^Code/, 'astro')
  await press(page, 'Update')
  await told(page, 'Code cannot be changed')
  await fill(page, /^Code/, 'ASTRO')
  await fill(page, 'Subject Category', 'Sciences')
  await press(page, 'Update')
  await told(page, 'Updated.')
  await fill(page, /^Subject$/, 'Astrology')
  await press(page, 'Update')
  // A new name for an existing subject raises a question first, and nothing is updated until a
  // reason is chosen.
  await page.getByLabel(/^It was misspelt/).check()
  await press(page, 'OK')
  await told(page, 'Updated.')
  await page.reload()
  await card.getByRole('button', { name: 'Select' }).click()
  expect(await page.getByRole('dialog').getByRole('definition').allTextContents()).toEqual([
    'Astrology',
    'Sciences',
    '',
  ])
  await page.keyboard.press('Escape')

  // Cancel must leave the card in place; the second click on its button depends on that.
  await card.getByRole('button', { name: 'Delete' }).click()
  await press(page, 'Cancel')
  await card.getByRole('button', { name: 'Delete' }).click()
  await press(page, 'Yes, delete it!')
  await page.getByRole('dialog', { name: 'Deleted!' }).getByText('Subject/Course has been deleted.').waitFor()
  expect(await card.count()).toBe(0)
})

test('a location takes a department that was just created, and no receiver that stands elsewhere', async () => {
  const page = await visit('principal', desk, '/schoolloc')
  await press(page, 'Add Location')
  // Waits until the departments have arrived, so that this page has had the list without SKY.
  // Coming back, it must offer the new one as well.
  await expect.poll(() => page.getByLabel('Dept Code').getByRole('option').count()).toBeGreaterThan(1)
  await page.goto(page.url().replace('schoolloc', 'minst'))
  await page
    .getByRole('link', { name: /Manage Department/ })
    .last()
    .click()
  await press(page, 'Add Department')
  await fill(page, 'Department Code', 'sky')
  await fill(page, 'Department Description', 'Stargazing')
  await press(page, 'Insert')
  await told(page, 'Updated.')
  await press(page, 'Close')
  await page.goBack()
  await page
    .getByRole('link', { name: /Manage Location/ })
    .last()
    .click()

  await press(page, 'Add Location')
  await fill(page, 'Location Code', 'dome')
  await fill(page, 'Location Description', 'Observatory')
  // This id already belongs to another location. After the refusal only the id is replaced, so the
  // other entries have to be still there for the second Insert.
  await fill(page, 'Receiver MAC Id', '02:00:00:00:00:01')
  await page.getByLabel('Dept Code').selectOption('SKY')
  await press(page, 'Insert')
  await told(page, 'Id already entered for another location!')
  await fill(page, 'Receiver MAC Id', 'R9')
  await press(page, 'Insert')
  await told(page, 'Updated.')
  await press(page, 'Close')
  // A function, so that each poll reads the row afresh. The fourth cell shows the description of
  // the department, not its code SKY.
  const cells = () => page.getByRole('row', { name: /DOME/ }).locator('th, td').allInnerTexts()
  await expect.poll(cells).toEqual(['DOME', 'Observatory', 'N', 'Stargazing', 'R9', ''])

  await press(page, 'Edit DOME')
  // Choosing the empty entry takes the department away again. The row must keep its other cells,
  // also after the reload.
  await page.getByLabel('Dept Code').selectOption('')
  await press(page, 'Update')
  await told(page, 'Updated.')
  await page.reload()
  await expect.poll(cells).toEqual(['DOME', 'Observatory', 'N', '', 'R9', ''])
})

test('a master has a page of its own, and its deletion there leads back to the list', async () => {
  const page = await workshop('masters&as=principal')
  await page.getByRole('article', { name: 'GROUND' }).getByRole('link', { name: 'Select' }).click()
  await page.getByRole('definition').filter({ hasText: 'Sports Ground' }).waitFor()
  await press(page, 'Delete')
  await press(page, 'Yes, delete it!')
  await press(page, 'OK')
  await page.getByRole('article', { name: 'GATE' }).waitFor()
  expect(await page.getByRole('article', { name: 'GROUND' }).count()).toBe(0)
})

/**
 * It has no code, which one of the cases below relies on; the others add theirs.
 */
const subject = { type: 'course', schoolID: 'GRN' }
const gate = 'GRN-locid-GATE'

// Who writes, what is written, and a part of the answer that has to come back. The third case is a
// principal writing for another school, and “eng” is refused although it differs in case from the
// subject that exists.
test.each([
  ['teacher', { insert: { ...subject, code: 'NEW' } }, 'not authorised'],
  ['teacher', { remove: gate }, 'not authorised'],
  ['principal', { insert: { ...subject, schoolID: 'MINI', code: 'NEW' } }, 'not authorised'],
  ['principal', { insert: subject }, 'Code'],
  ['principal', { insert: { ...subject, code: 'eng' } }, 'exists'],
  ['principal', { insert: { ...subject, code: 'A B' } }, 'cannot have spaces'],
  ['principal', { update: gate, change: { set: { code: 'DOOR' } } }, 'be changed'],
  ['principal', { update: gate, change: { set: { sensitive: 'maybe' } } }, 'none of the choices'],
  ['principal', { update: gate, change: { set: { recvId: '02:00:00:00:00:02' } } }, 'another location'],
  ['principal', { update: gate, change: { set: { deptId: 'NONE' } } }, 'not found'],
])('the server holds the rules by itself: %s, %j', async (person, write, said) => {
  const client = await connectTo(school, person)
  // A write that went through would have no error text, and the expectation fails on that as well.
  expect((await client.write('schoolother', write)).error?.text).toContain(said)
  client.close()
})
