import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { button, sees } from './hands.ts'
import { desk, journey } from './school.ts'

const { visit } = journey()

const fifth = `GRN-${sampleYear().year}-5-A`

const focused = (page: Page) =>
  page.evaluate(() => {
    const { labels, ariaLabel, textContent } = document.activeElement as HTMLInputElement
    return (labels?.[0]?.textContent || ariaLabel || textContent)?.trim()
  })

test('Enter in a line goes on, and sends only what is complete', async () => {
  const teacher = await visit('teacher', desk, `/createmsgclsFrmHome?class=${fifth}`)
  await teacher.getByLabel('Message for').selectOption('Class')
  const subject = teacher.getByLabel('Subject')
  await subject.fill('Trip on Friday is')
  await teacher.getByRole('textbox', { name: 'Message' }).waitFor()
  await subject.press('Enter')
  expect(await focused(teacher)).toBe('Message')
  await button(teacher, 'Send').click()
  await sees(teacher, 'You need to write something')
})
