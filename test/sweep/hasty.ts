import type { Page } from 'playwright-core'

/** Runs in the page: notes each form that is sent though something is still to be filled in, and sends none. */
function watchForms() {
  const found: string[] = []
  const lines = 'input:not([type=hidden], [type=file], [type=color], [type=radio], [type=checkbox]), select, textarea'
  const isEmpty = (field: HTMLElement) =>
    !((field as HTMLInputElement).value || (field.isContentEditable && field.textContent))
  addEventListener(
    'submit',
    event => {
      event.preventDefault()
      event.stopImmediatePropagation()
      const all = (event.target as HTMLElement).querySelectorAll<HTMLElement>(`${lines}, [contenteditable=true]`)
      const shown = [...all].filter(field => field.checkVisibility() && !field.closest('[role=toolbar]'))
      const from = document.activeElement as HTMLInputElement
      if (shown.length > 1 && shown.some(isEmpty)) found.push(`sent from “${from.labels?.[0]?.textContent}”`)
    },
    true,
  )
  Object.assign(window, { sentTooEarly: found })
}

/** Presses Enter in each line and on each choice of the forms that show. Answers how many there are, and what was sent too early. */
export async function hastyKeys(page: Page) {
  await page.evaluate(watchForms)
  const fields = page.locator('form :is(input:not([type=hidden], [type=file], [type=color]), select):visible')
  await fields.first().waitFor()
  const count = await fields.count()
  // A key that comes at once is taken by nobody.
  await page.waitForTimeout(500)
  for (let place = 0; place < count; place++) {
    await fields.nth(place).focus()
    await page.keyboard.press('Enter')
  }
  return { count, early: await page.evaluate(() => (window as unknown as { sentTooEarly: string[] }).sentTooEarly) }
}
