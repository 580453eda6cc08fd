import axe from 'axe-core'
import { expect, test } from 'vitest'
import { journey } from './school.ts'

const { visit, workshop } = journey()

test.each(['', 'lime', 'yellow', 'cyan', 'red'])(
  'every colour can be read, in a school that wears "%s"',
  async colour => {
    const page = await workshop(`colours&school=${colour}`, { width: 1280, height: 1600 })
    await page.getByText('Badge').first().waitFor()
    await page.evaluate(axe.source)
    const { violations, incomplete, passes } = await page.evaluate<axe.AxeResults>(
      'axe.run({ runOnly: ["color-contrast"] })',
    )
    expect([...violations, ...incomplete].flatMap(({ nodes }) => nodes.map(node => node.html))).toEqual([])
    expect(passes[0]!.nodes.length).toBeGreaterThan(150)
  },
)

test('the keyboard skips the bar and the tiles, and the tile of the open screen is marked', async () => {
  const page = await visit('parent')
  const marked = page.locator('main .tile[aria-current]')
  await marked.getByText('Dashboard').waitFor()
  await page.getByRole('link', { name: 'Messages HW,CW' }).click()
  await marked.getByText('Messages').waitFor()
  expect(await marked.count()).toBe(1)

  await page.getByRole('button', { name: 'Back', exact: true }).focus()
  await page.keyboard.press('Shift+Tab')
  expect(await page.locator(':focus').textContent()).toBe('Skip to content')
  await page.keyboard.press('Tab')
  const ring = () => page.locator(':focus').evaluate(one => getComputedStyle(one).outlineColor)
  expect(await ring()).toBe(await page.locator('.top-bar').evaluate(bar => getComputedStyle(bar).color))
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Enter')
  expect(await page.locator(':focus').getAttribute('data-screen')).toBe('msgList')
})

test('nothing pulses for whoever wants less motion', async () => {
  const page = await workshop('colours')
  const pulsing = () =>
    page
      .locator('.status')
      .first()
      .evaluate(dot => dot.getAnimations().length)
  expect(await pulsing()).toBe(1)
  await page.emulateMedia({ reducedMotion: 'reduce' })
  expect(await pulsing()).toBe(0)
})
