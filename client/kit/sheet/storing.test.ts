/*
 * Runs storeSeen against a mocked service and a mocked dialog, with a list of 600 rows that goes
 * out in portions. Each test queues the person's answers and, where needed, the errors of the
 * storing calls, then compares what is reported with what the fake service really holds. The fake
 * storing call compares marks, so a batch whose meaning has changed since it was looked at is
 * turned down. That state is shared at module level and set back before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type Meant, meanings } from '../../../contract/meant.ts'
import type { Outlook } from '../../../contract/outlook.ts'
import type { LoadBatch, LoadOutcome } from '../../../contract/sheets/load.ts'
import { ServiceError } from '../../core/service/press.ts'
import { ask } from '../../core/work/notices.ts'
import { nothing } from './sending.ts'
import { storeSeen } from './storing.tsx'

/** A service that stores the first cells of rows, and a person who reads what it would do. */
const held: unknown[] = []
/**
 * A set, because the same meaning arrives once per portion and the tests only ask which meanings
 * were stored.
 */
const storedAs = new Set<Meant | undefined>()
/**
 * Each storing call takes one entry from the front. An undefined or missing entry leaves the
 * decision to the marks, so `[undefined, overtaken]` stores the first portion and stops at the
 * second.
 */
let outcomes: (Error | undefined)[] = []
const added = (data: LoadBatch['data']) => data.map(([id]) => String(id))
/** Where the list asks what is meant, a slip has consequences of its own. */
let choice: LoadOutcome['choice']
/**
 * Only a slip alters the mark, and only while the list asks for a meaning. Answering "change"
 * after a look without any meaning therefore still matches, and is stored without a second dialog.
 */
const markOf = ({ data, meant }: LoadBatch) => added(data).join() + (choice && meant === 'slip' ? meant : '')
const outlookOn = vi.fn(async (_: string, batch: LoadBatch) => ({
  result: { ...nothing, loaded: batch.data.length, added: added(batch.data), choice },
  told: [`push ${batch.data[0]![0]}`, 'push everybody'],
  owes: [],
  mark: markOf(batch),
}))
// The wrapper puts off reading `outlookOn` until it is called: vitest hoists `vi.mock` above the
// constants, so naming it directly would read it before it is set.
vi.mock('../../core/service/connection.ts', () => ({
  outlookOn: (...args: Parameters<typeof outlookOn>) => outlookOn(...args),
  callAsSeen: (seen: Outlook) => async (_: string, batch: LoadBatch) => {
    const error = outcomes.shift() ?? (seen.mark === markOf(batch) ? undefined : overtaken)
    if (error) throw error
    storedAs.add(batch.meant)
    held.push(...added(batch.data))
    return { ...nothing, loaded: batch.data.length }
  },
}))
vi.mock('../../core/work/actions.ts', () => ({
  asking: {
    // Passes the preselected value on to `ask`, so the last test can read from its calls what each
    // dialog offered.
    meant:
      (title: string, _: unknown, { value }: { value?: Meant }) =>
      async () =>
        (await ask({ title, inputs: [{ value }] }))?.[0],
  },
}))
vi.mock('../../core/work/notices.ts', () => ({ ask: vi.fn(), textOf: (error: Error) => error.message }))

const rows = Array.from({ length: 600 }, (_, at) => [`S${at}`])
const batch: LoadBatch = { type: 'inputdata', schl: 'GRN', dtype: '1', data: rows }
const said = () => vi.mocked(ask).mock.calls.map(([{ title }]) => title)
/**
 * storeSeen shows the list again only for a ServiceError that has an outlook; a plain Error ends
 * the task instead.
 */
const overtaken = new ServiceError({ text: 'Look again', outlook: { result: 0, told: [], owes: [], mark: '' } })

beforeEach(() => {
  held.length = 0
  outcomes = []
  choice = undefined
  storedAs.clear()
  vi.mocked(ask).mockReset()
})

const store = async () => {
  const { answer, isStored } = await storeSeen(
    batch,
    (portion, press) => press('load', portion),
    answer => answer as LoadOutcome,
  )
  const { loaded, refused } = answer as LoadOutcome
  return [isStored, loaded, refused.length, held.length]
}

test.each([
  ['stores all portions once they were seen', [true], [], [true, 600, 0, 600]],
  ['stores nothing for whoever goes back', [false], [], [false, 600, 0, 0]],
  ['shows again what somebody else has changed', [true, true], [undefined, overtaken], [true, 600, 0, 600]],
  [
    'keeps what is left when the person then goes back',
    [true, undefined],
    [undefined, overtaken],
    [true, 200, 400, 200],
  ],
  ['keeps what is left when the line breaks', [true], [undefined, new Error('No connection')], [true, 200, 400, 200]],
])('a long list %s', async (_, answers, errors, outcome) => {
  // An empty array is truthy and so means "store", while undefined means going back.
  for (const answer of answers) vi.mocked(ask).mockResolvedValueOnce(answer ? [] : undefined)
  outcomes = errors
  expect(await store()).toEqual(outcome)
  expect(said()).toHaveLength(answers.length)
})

// In the third case the slip changes the mark, so it is shown again; "change" then no longer
// matches the look made for the slip, which brings a third dialog, and the second "change" stores.
test.each<[string, answers: (Meant | undefined)[], stored: Meant[]]>([
  ['is stored at once where nothing else follows', ['change'], ['change']],
  ['shows what else follows from the answer, which then stands', ['slip', 'slip'], ['slip']],
  ['hears the last answer', ['slip', 'change', 'change'], ['change']],
  ['stores nothing of a long list where the person then goes back', ['slip', undefined], []],
])('a list that asks what is meant %s', async (_, answers, stored) => {
  choice = meanings.charge
  for (const answer of answers) vi.mocked(ask).mockResolvedValueOnce(answer && [answer])
  await store()
  expect([...storedAs]).toEqual(stored)
  expect(held).toHaveLength(stored.length * rows.length)
  const offered = vi.mocked(ask).mock.calls.map(([{ inputs }]) => inputs?.[0]?.value)
  expect(offered).toEqual([undefined, ...answers.slice(0, -1)])
})
