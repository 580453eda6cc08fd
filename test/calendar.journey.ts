/*
 * Walks through the calendar page twice, with pointer and with keys, on the screens behind the
 * `calendar` workshop. Expected dates are worked out from one `today`, read when the module loads,
 * so they move with the day of the run.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { journey, phone } from './school.ts'

const { workshop } = journey()
const today = dayjs()
/**
 * Anchored at the start only, since a day's name may go on after its date.
 */
const named = (date: dayjs.Dayjs) => new RegExp(`^${date.format('dddd, D MMMM YYYY')}`)

test('a thumb finds what a day holds, and opens it', async () => {
  const page = await workshop('calendar', phone)
  const school = page.locator('.card-box', { hasText: 'School' }).first()
  await school.getByRole('button', { name: 'Bus 4 leaves early' }).click()
  await page.getByText('Calendar Event Detail').waitFor()

  await school.getByRole('button', { name: 'Next' }).click()
  await school.getByText(today.add(1, 'month').format('MMM-YYYY')).waitFor()
  await school.getByRole('button', { name: 'Today' }).click()
  await school.getByRole('button', { name: 'day', exact: true }).click()
  await school.getByRole('button', { name: 'Next' }).click()
  await school.getByRole('button', { name: 'Fee reminder' }).waitFor()
  // Equal widths mean that nothing on the phone sticks out sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(phone.width)
})

test('the keys walk through the days, and a refused day stays unchosen', async () => {
  const page = await workshop('calendar')
  const picker = page.locator('.card-box', { hasText: 'Working date' })
  const chosen = picker.locator('[aria-pressed=true]')
  await picker.getByRole('button', { name: named(today) }).focus()
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('Enter')
  // ArrowUp goes back a week and ArrowLeft one more day: from the 20th to the 12th.
  const before = today.subtract(8, 'day')
  await picker.getByText(`Working Date is ${before.format('YYYY-MM-DD')}`).waitFor()
  expect(await chosen.textContent()).toMatch(named(before))

  // Nine steps from eight days ago end on tomorrow, the first day that is refused; the old choice
  // must then still stand.
  for (let day = 0; day < 9; day++) await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  await page.getByText("Date for attendance can't be in future").waitFor()
  await picker.getByText(`Working Date is ${before.format('YYYY-MM-DD')}`).waitFor()
})
