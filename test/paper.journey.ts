import { expect, test } from 'vitest'
import { press, sees } from './hands.ts'
import { journey } from './school.ts'

const { visit } = journey()

test('a long table is printed with all its rows, without the bars, and scrolls again afterwards', async () => {
  const page = await visit('principal', undefined, '/repStudent')
  await press(page, 'Student List')
  await sees(page, /^300 rows$/)
  const rows = page.locator('.report tbody tr[data-key]')
  const drawn = await rows.count()
  expect(drawn).toBeLessThan(100)

  await page.emulateMedia({ media: 'print' })
  // What the browser does first of all when people print.
  const printed = await page.evaluate(() => {
    dispatchEvent(new Event('beforeprint'))
    const table = document.querySelector('.report')!
    return {
      rows: table.querySelectorAll('tbody tr[data-key]').length,
      fits: table.getBoundingClientRect().right <= innerWidth,
      bars: [...document.querySelectorAll<HTMLElement>('.top-bar, .bottom-bar, .btn')].filter(bar => bar.offsetHeight)
        .length,
    }
  })
  expect(printed).toEqual({ rows: 300, fits: true, bars: 0 })

  await page.evaluate(() => dispatchEvent(new Event('afterprint')))
  await page.emulateMedia({ media: 'screen' })
  await expect.poll(() => rows.count()).toBe(drawn)
  // So many columns can be read on paper that lies on its side.
  const paper = await page.pdf({ format: 'A4', preferCSSPageSize: true })
  expect(paper.toString('latin1')).toMatch(/MediaBox \[0 0 842/)
})
