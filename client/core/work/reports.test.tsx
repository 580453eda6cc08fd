// @vitest-environment jsdom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { setSubject } from '../person/state.ts'
import { account } from '../service/connection.ts'
import { toasts } from './notices.ts'
import { patiently, type Report, useReport } from './reports.ts'

// A real signal, so that setting `account.value` to null in the last test recomputes the shelf of
// kept results as a sign-out does.
vi.mock('../service/connection.ts', async () => ({ account: (await import('@preact/signals')).signal('principal') }))

let report: Report<string, [Promise<string>]>

function Screen({ kept }: { kept?: string }) {
  // What `run` is given is itself the promise that `make` returns, so each test decides when and
  // how a run ends.
  report = useReport((answer: Promise<string>) => answer, { ...patiently, kept })
  return <p>{`${report.value ?? 'nothing'}${report.busy ? ', busy' : ''}`}</p>
}

const draw = (content: preact.ComponentChild) => act(() => render(content, document.body))
const page = () => document.body.textContent
const said = () => toasts.value.map(toast => toast.text)

/** Starts a run, and gives the means to end it. */
async function start() {
  let end: (outcome: string | Promise<string>) => void
  let ran: Promise<boolean>
  // The braces keep the run's promise from `act`, which would otherwise wait for an end that comes
  // later. `run` calls `make` before its first await, so `end` is set by then.
  await act(() => {
    ran = report.run(new Promise(resolve => (end = resolve)))
  })
  return (outcome: string | Error) =>
    act(async () => {
      end(outcome instanceof Error ? Promise.reject(outcome) : outcome)
      await ran
    })
}

beforeEach(async () => {
  await draw(null)
  toasts.value = []
})

test('only the newest run counts, and one that fails leaves the last result', async () => {
  await draw(<Screen />)
  // Each start dismisses the notice of the run before, so a single one is left, that of the third.
  const [first, second, third] = [await start(), await start(), await start()]
  await first(new Error('too late to matter'))
  expect([page(), said()]).toEqual(['nothing, busy', [patiently.wait[1]]])
  // The third clears `awaited` as it ends. The second then no longer matches its own turn, and
  // February is dropped.
  await third('March')
  await second('February')
  expect([page(), said()]).toEqual(['March', []])
  await (await start())(new Error('refused'))
  expect([page(), said()]).toEqual(['March', ['Ooops! ..met with an error']])
})

test.each([
  [undefined, 'nothing'],
  ['refusals', 'March'],
])('kept as %s, a run that ends while the screen is away shows %s on coming back', async (kept, shown) => {
  await draw(<Screen kept={kept} />)
  const end = await start()
  // Unmounting ends the wait of an unkept slot. A kept one stays on the shelf, where March still
  // arrives.
  await draw(null)
  await end('March')
  await draw(<Screen kept={kept} />)
  expect([page(), said()]).toEqual([shown, []])
})

test.each([
  ['class', () => setSubject({ class: '5-B' })],
  ['sign-in', () => (account.value = null)],
])('neither a result nor a run outlives its %s', async (_, leave) => {
  await draw(<Screen kept="absences" />)
  await (await start())('March')
  // March already shows and April is under way when the shelf changes, so both the stored result
  // and the late one are tested.
  const end = await start()
  await act(() => void leave())
  await end('April')
  expect([page(), said()]).toEqual(['nothing', []])
})
