/*
 * Takes the measurements one after the other and prints each beside its limit. The type check and
 * the build run first, as processes of their own; then one school is started and serves all the
 * rest, so later measurements meet the data that earlier ones stored. A figure over its limit is
 * only marked as missed and the run goes on, while an error ends it.
 */
import { execFileSync } from 'node:child_process'
import { newPrices } from './bench/fees.ts'
import { timed } from './bench/measure.ts'
import { morning } from './bench/morning.ts'
import { firstVisit, parentsHome, tap, typedSearch } from './bench/pages.ts'
import { report, yearReport } from './bench/reports.ts'
import { shownList, slowestSheet } from './bench/sheets.ts'
import { School } from './server.ts'

/** Measures what people wait for, on the build that they get, in a school of 5,000. Prints it; nothing depends on it. */

function row(what: string, found: number, most: number, unit = 'ms') {
  // Rounds for print only: 100.4 against a limit of 100 is printed as 100 and still marked as
  // missed.
  const amount = (value: number) => `${value.toFixed(0).padStart(5)} ${unit}`
  console.log(`${what.padEnd(52)}${amount(found)}   at most ${amount(most)}${found > most ? '   missed' : ''}`)
}

/**
 * Uses the same Node as this process and blocks until the tool ends. A tool that fails throws
 * here, so no time is printed for it.
 */
const running = (...args: string[]) => timed(() => execFileSync(process.execPath, args, { stdio: 'inherit' }))

row('Type check', await running('node_modules/typescript/bin/tsc', '-p', '.'), 5000)
row('Production build', await running('node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'), 15_000)

const school = new School({ ORBILANE_STUDENTS: '5000' })
await school.start()
try {
  const visit = await firstVisit(school)
  // Bytes become kB by thousands: 57,300 are printed as 57.
  row('Script before the sign-in shows, compressed', visit.bytes / 1000, 60, 'kB')
  row('Opening the page until the sign-in can be used', visit.time, 1400)

  const home = await parentsHome(school)
  row('A parent’s home, nothing cached', home.uncached, 1700)
  row('A parent’s home, coming back', home.cached, 800)

  row('From a tap to the next screen', await tap(school), 100)
  row('From a key to the result, among 5,000 students', await typedSearch(school), 100)

  const families = await morning(school)
  row('1,000 families open the feed', families.opening, 3000)
  row('They get one message', families.getting, 3000)
  row('They all read it', families.reading, 3000)
  row('A teacher’s longest wait meanwhile', families.longestWait, 250)

  const shown = await shownList(school)
  row('What one row of “Student” would change', shown.one, 500)
  row('What 5,000 rows would change', shown.all, 5000)
  row('A teacher’s longest wait meanwhile', shown.longestWait, 250)

  const sheet = await slowestSheet(school)
  row(`The slowest sheet, sent back whole: ${sheet.title}`, sheet.time, 5000)
  row('A teacher’s longest wait meanwhile', sheet.longestWait, 250)

  const prices = await newPrices(school)
  row(`What another price does to ${prices.accounts} accounts`, prices.shown, 5000)
  row('They follow it', prices.stored, 5000)
  row('5,000 accounts are worked out anew', prices.all, 5000)
  row('A teacher’s longest wait meanwhile', prices.longestWait, 250)

  row('The list of 5,000 students, every column', await report(school, 'repTabularStudent1Data', 'GRN'), 1000)
  row('The health of all classes', await report(school, 'clsStudentHealth', { school: 'GRN', cls: 'ALL' }), 1000)
  // Restarts the school with a year of attendance added. Coming last, it leaves the reports above
  // to be measured without that.
  row('A year’s attendance of 5,000, student by student', await yearReport(school), 1000)
} finally {
  // Runs after a failed measurement too, so that the school does not stay behind.
  await school.close()
}
