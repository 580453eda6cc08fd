import { setTimeout } from 'node:timers/promises'
import type { Page } from 'playwright-core'

/** Presses Enter in each line and on each choice of the forms on a page, and of those that its buttons open. */

const fields = 'form :is(input:not([type=hidden], [type=file], [type=color]), select):visible'
const opens = /^(Add|Apply|Change|Create|Edit|Enter|Insert|Pick|Request|Update|Write)\b/

/** Runs in the page: notes each form that is sent though something is still to be filled in, and sends none. */
function watchForms() {
  const found: string[] = []
  const lines = 'input:not([type=hidden], [type=file], [type=color], [type=radio], [type=checkbox]), select, textarea'
  const isEmpty = (field: Element) =>
    !((field as HTMLInputElement).value || (field.matches('div') && field.textContent))
  addEventListener(
    'submit',
    event => {
      event.preventDefault()
      event.stopImmediatePropagation()
      const form = event.target as HTMLElement
      const shown = [...form.querySelectorAll(`${lines}, [contenteditable=true]`)].filter(
        field => field.checkVisibility() && !field.closest('[role=toolbar]'),
      )
      const here = document.activeElement as HTMLInputElement
      if (shown.length > 1 && shown.some(isEmpty)) found.push(`is sent from “${here.labels?.[0]?.textContent}”`)
    },
    true,
  )
  Object.assign(window, { sentTooEarly: found })
}

async function pressEverywhere(page: Page) {
  const all = page.locator(fields)
  // One of each kind of row says it for all.
  for (let place = Math.min(await all.count(), 60); place-- > 0; ) {
    const field = all.nth(place)
    await field.focus({ timeout: 300 }).catch(() => {})
    await page.keyboard.press('Enter')
  }
}

export async function hastyKeys(page: Page) {
  if (!(await page.evaluate(() => 'sentTooEarly' in window))) await page.evaluate(watchForms)
  await pressEverywhere(page)
  const buttons = page.locator('main button:visible:not(form *, [disabled])')
  const names = await buttons.allInnerTexts()
  for (const [place, name] of names.entries()) {
    if (!opens.test(name.trim()) || names.indexOf(name) < place) continue
    await buttons
      .nth(place)
      .click({ timeout: 500 })
      .catch(() => {})
    await setTimeout(250)
    await pressEverywhere(page)
    await page.evaluate(() => {
      for (const close of document.querySelectorAll<HTMLElement>('dialog[open] [aria-label=Close]')) close.click()
    })
  }
  return page.evaluate(() => (window as unknown as { sentTooEarly: string[] }).sentTooEarly.splice(0))
}
