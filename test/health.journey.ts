/*
 * Follows medical records through the screens of those who handle them. Pages of several people
 * are opened before a record exists, and each step on one page is then awaited on another, which
 * shows that changes arrive without a reload. An event passes from teacher to nurse, doctor,
 * administrator and parent; check-ups are typed or pasted as rows, and corrected before the family
 * sees them. The steps build on each other, since every release opens the way for the next person.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { sampleYear } from '../server/sample/year.ts'
import { choose, press, sees, updateApplication, way } from './hands.ts'
import { desk, journey, open, pasteRows, phone } from './school.ts'

const { visit } = journey()

const fifth = `/clsHome/GRN-${sampleYear().year}-5-A`

const card = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text })
/**
 * Takes the first match, as a card or a button name given in part may fit more than one.
 */
const pressOn = (page: Page, text: string, name: string) =>
  card(page, text).getByRole('button', { name }).first().click()
const answer = (page: Page, question: string, name: string) =>
  page.getByRole('group', { name: question }).getByLabel(name).check()

/**
 * Waits for the warning before agreeing and for the outcome before pressing OK, so a wrong
 * question fails here and is not simply confirmed.
 */
async function confirm(page: Page, warning: string) {
  await sees(page, warning)
  await press(page, 'Yes, do it!')
  await sees(page, 'Record has been sent.')
  await press(page, 'OK')
}

/**
 * The awaited words may be a refusal as well as a success; after a refusal the same form is filled
 * in further.
 */
async function save(page: Page, button: string, said: string) {
  await press(page, button)
  await sees(page, said)
}

async function inClass(path: string) {
  const page = await visit('teacher', desk, fifth)
  await way(page, path).first().click()
  return page
}

/**
 * Waiting for a record that is already there makes sure the list has loaded. Later checks that
 * something is absent count at once and would pass on an empty page.
 */
async function medicalPageOfIshaan() {
  const page = await visit('parent', phone, '/stdHome/GRN-S1001')
  await page.getByRole('link', { name: 'Medical' }).click()
  await sees(page, 'Grazed knee')
  return page
}

test('an event moves from the teacher to the open screens of nurse, doctor, administrator and parent', async () => {
  // All five are open before the event is made, so whatever they show of it has to reach them
  // live.
  const [teacher, nurse, doctor, admin, parent] = await Promise.all([
    inClass('/infirmClsList'),
    visit('nurse', desk, '/infirmmain'),
    visit('doctor', desk, '/infirmmain'),
    visit('principal', desk, '/infirmadmin'),
    medicalPageOfIshaan(),
  ])
  await press(teacher, 'Add')
  await save(teacher, 'Insert', 'Cannot create Medical event without student name')
  await teacher.getByRole('combobox', { name: 'Student' }).selectOption('GRN-S1001')
  await teacher.getByLabel('Short Description').fill('Bee sting')
  await answer(teacher, 'To be seen', 'Yes')
  await save(teacher, 'Insert', 'Updated.')
  await press(teacher, 'Close')
  await pressOn(teacher, 'Bee sting', 'Release')
  await confirm(teacher, 'Please take the patient to Infirmary!')

  await pressOn(nurse, 'Bee sting', 'Edit')
  await nurse.getByRole('textbox', { name: 'Diagnosis' }).fill('Swollen hand')
  await answer(nurse, 'Is Doctor advice required?', 'Yes')
  await save(nurse, 'Update', 'Updated.')
  await pressOn(nurse, 'Bee sting', 'Release')
  await confirm(nurse, 'to Doctor for his/her advice')
  await sees(nurse, 'This record is in the doctor’s queue.')

  const release = admin.getByRole('row', { name: 'Bee sting' }).getByRole('button', { name: 'Release to parents' })
  // The record is still in the doctor's queue, so the administrator cannot pass it on yet.
  expect(await release.isDisabled()).toBe(true)
  await pressOn(doctor, 'Bee sting', 'Edit')
  await sees(doctor, 'Swollen hand')
  await doctor.getByRole('textbox', { name: "Doctor's Report" }).fill('No allergy')
  await save(doctor, 'Update', 'Updated.')
  await pressOn(doctor, 'Bee sting', 'Release')
  await confirm(doctor, 'edit is not possible after this')

  expect(await card(parent, 'Bee sting').count()).toBe(0)
  // A click waits until the button is enabled, which gives the doctor's release time to arrive on
  // this page.
  await release.click()
  await admin.getByRole('dialog').getByText('Ishaan Krishnan (S1001), Bee sting').waitFor()
  await confirm(admin, 'This will release the record to parent.')
  await pressOn(parent, 'Bee sting', 'View')
  await sees(parent, 'No allergy')
  await press(parent, 'Get More Details....')
  await parent.locator('#hTrend').waitFor()
  await sees(parent, 'Swollen hand')

  // Sent back for the report alone: the nurse has seen the child.
  await admin.getByRole('row', { name: 'Bee sting' }).getByRole('button', { name: 'Update' }).click()
  await answer(admin, 'Released By Teacher', 'No')
  await answer(admin, 'Released To Parents', 'No')
  await save(admin, 'Update', 'Updated.')
  // The same button now leads to another question: the first time it sent the child to the
  // infirmary, this time it goes straight to the administrator.
  await pressOn(teacher, 'Bee sting', 'Release')
  await confirm(teacher, 'This will release it to the admin')
})

test('a check-up is typed, and the family sees it once it is shown; others are loaded', async () => {
  const [teacher, parent] = await Promise.all([inClass('/classMed'), medicalPageOfIshaan()])
  await parent.getByRole('tab', { name: 'Tests' }).click()
  await sees(parent, 'Medical Test Info - Latest 5')

  await press(teacher, 'Add')
  await teacher.getByRole('combobox', { name: 'Student' }).selectOption('GRN-S1001')
  // 1450 is above the limit of 220 and is refused; the form stays open, and 145 goes through.
  await teacher.getByLabel('Height (cm)').fill('1450')
  await save(teacher, 'Insert', 'must be at most 220')
  await teacher.getByLabel('Height (cm)').fill('145')
  await teacher.getByLabel('Dental hygiene').fill('Braces')
  await save(teacher, 'Insert', 'Record has been posted')
  await teacher.keyboard.press('Escape')
  // Inserting alone does not reach the family; that takes the Show below.
  expect(await parent.getByText('Braces').count()).toBe(0)
  await pressOn(teacher, 'Ishaan Krishnan', 'Show')
  await teacher
    .getByRole('dialog')
    .getByText(/^Ishaan Krishnan, \d/)
    .waitFor()
  await confirm(teacher, 'This will show this record to Student/Parent')
  await sees(parent, 'Braces')

  await open(teacher, '/smedicalload')
  // Columns are parted by bars, and an empty one is left out by leaving nothing between two bars.
  // The third, empty here, holds a date in the next test.
  await pasteRows(teacher, 'S1001|||146|36|6|6|Braces are off')
  await updateApplication(teacher)
  await sees(teacher, '1 row was loaded.')
  // No Show is pressed after this load, and the row still arrives on the parent's open page.
  await sees(parent, 'Braces are off')
})

test('the nurse looks at what she has loaded of a check-up day, corrects it and shows it to the family', async () => {
  const [nurse, parent] = await Promise.all([visit('nurse', phone, '/infirmmain'), medicalPageOfIshaan()])
  await parent.getByRole('tab', { name: 'Tests' }).click()
  await nurse.getByRole('link', { name: 'Load Medical Results' }).click()
  // The row is dated yesterday, so the check-up was held before the day it is loaded.
  await pasteRows(nurse, `S1001||${addDays(today(), -1)}|147|36|1|1|Two fillings`)
  await updateApplication(nurse)
  await sees(nurse, '1 row was loaded.')
  await nurse.getByRole('link', { name: 'Medical Test Info' }).click()
  await choose(nurse, 'Select Class', '5 - A')
  await pressOn(nurse, 'Ishaan Krishnan', 'Update')
  // Corrected before it is shown, and the parent's page is then searched for the corrected words.
  await nurse.getByLabel('Dental hygiene').fill('One filling')
  await save(nurse, 'Update', 'Record has been posted')
  await nurse.keyboard.press('Escape')
  await pressOn(nurse, 'Ishaan Krishnan', 'Show')
  await confirm(nurse, 'This will show this record to Student/Parent')
  await sees(parent, 'One filling')
})
