/*
 * One address serves both sides of printing. Without names handed over, the page shows the
 * buttons, and Print opens the same address with two names; where toPrint gives names, the report
 * card is drawn instead. The address is passed on whole, so the rows asked for hold in the printed
 * window too.
 */
import { openPrintPage, toPrint } from '../../client/core/navigation/printing.ts'
import { signOut } from '../../client/core/person/session.ts'
import { Button } from '../../client/kit/Button.tsx'

/**
 * `&rows=` sets the length of the table, 45 without it. Marks stay between 60 and 99: the seventh
 * is 60 + 42 % 40 = 62.
 */
const marks = Array.from({ length: Number(new URLSearchParams(location.search).get('rows') ?? 45) }, (_, i) => [
  `Subject ${i + 1}`,
  60 + ((i * 7) % 40),
])

/** A page for paper in a window of its own, and the way there. */
export default function Paper() {
  const names = toPrint<string[]>()
  if (!names)
    return (
      <div class="flex gap-2">
        <Button onClick={() => openPrintPage(location.href, ['Anna', 'Ben'])}>Print</Button>
        <Button onClick={signOut}>Sign out</Button>
      </div>
    )
  return (
    <div class="paper">
      <div class="whole">
        <div class="region">
          <h1 class="text-center font-bold text-2xl">Report Card</h1>
          <p>Names: {names.join(' and ')}</p>
          <table class="table">
            <thead style={{ background: 'lightgrey' }}>
              <tr>
                <th>Subject</th>
                <th>Result</th>
              </tr>
            </thead>
            <tbody>
              {marks.map(([subject, mark]) => (
                <tr key={subject}>
                  <td>{subject}</td>
                  <td>{mark}</td>
                </tr>
              ))}
            </tbody>
          </table>
          <p style={{ marginTop: 'auto' }}>Class Teacher ..........................</p>
        </div>
      </div>
    </div>
  )
}
