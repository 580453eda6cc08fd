import type { RollCall } from '../../contract/attendance/calls.ts'
import { type Day, isDay, today } from '../../contract/days.ts'
import { asking, useAction } from '../core/work/actions.ts'
import { useKept } from '../core/work/entry.ts'
import { toast } from '../core/work/notices.ts'
import { useTask } from '../core/work/tasks.ts'
import { mayDiscard } from '../kit/discarding.ts'

/** What is wrong with a date for which attendance is to be taken. */
export function dayProblem(date: Day): string | undefined {
  if (!date) return 'Date needs to be entered'
  if (!isDay(date)) return 'Date is incorrect'
  if (date > today()) return 'Date is in future'
  return undefined
}

interface Terms<Chosen, Line> {
  /** Names the roll call and whose it is. */
  about: [name: string, ...of: unknown[]]
  /** What is chosen until the person chooses otherwise. */
  start: Chosen
  /** Why there can be no roll call for these choices; without it, only the date is looked at. */
  problem?: (chosen: Chosen) => string | undefined
  load: (chosen: Chosen) => Promise<RollCall<Line>>
  /** Answers false when it has said why it can't. */
  record: (chosen: Chosen, rollCall: RollCall<Line>, reason: string) => Promise<unknown>
  /** Takes back what was recorded under a wrong date or lesson. */
  remove: (record: string) => Promise<unknown>
}

interface Entered<Chosen, Line> {
  /** The day on which all this was entered. */
  since?: Day
  choices?: Partial<Chosen>
  /** The roll call as it was loaded, with its date: a page may stay open past midnight. Devices keep it by this name. */
  sheet?: RollCall<Line> & { date: Day }
  /** Why this roll call replaces another. */
  reason?: string
  /** What the person has changed on it, by line. */
  marks?: Record<string, Partial<Line>>
}

export interface Marked {
  _id: string
}

const withMarks = <Line extends Marked>(rollCall: RollCall<Line>, marks: Record<string, Partial<Line>> = {}) => ({
  ...rollCall,
  aList: rollCall.aList.map(line => ({ ...line, ...marks[line._id] })),
})

const differ = (one: unknown, other: unknown) => JSON.stringify(one) !== JSON.stringify(other)

/** What has happened since a roll call was loaded, where the person must see it before submitting. */
function newsOf<Line extends Marked>(loaded: RollCall<Line>, now: RollCall<Line>) {
  const ids = ({ aList }: RollCall<Line>) => aList.map(line => line._id).sort()
  if (loaded.pCheck === now.pCheck && !differ(loaded.aList, now.aList)) return undefined
  // Until a roll call is recorded, its lines follow leave and registrations.
  return now.pCheck && !differ(ids(loaded), ids(now))
    ? 'This attendance has been recorded meanwhile.'
    : 'The list has changed meanwhile.'
}

export type Taking<Chosen extends { date: Day }, Line extends Marked> = ReturnType<typeof useTaking<Chosen, Line>>

/**
 * Taking attendance, of students or of employees: choose, load the roll call, mark, submit. The marks stay until they are
 * recorded, also when the page is left.
 */
export function useTaking<Chosen extends { date: Day }, Line extends Marked>(terms: Terms<Chosen, Line>) {
  const entered = useKept<Entered<Chosen, Line>>(terms.about, {}, ({ marks }) => !!marks)
  /** What was entered on an earlier day is dropped, but for marks that were never submitted. */
  const current = () => (entered.unsaved || entered.value.since === today() ? entered.value : {})
  const enter = (next: Entered<Chosen, Line>) => {
    entered.value = { since: today(), ...next }
  }
  const { since, choices, sheet: loaded, marks, reason = '' } = current()
  const rollCall = loaded && withMarks(loaded, marks)
  const chosen: Chosen = { ...terms.start, ...choices, ...(loaded && { date: loaded.date }) }
  const isOverdue = !!loaded && loaded.date === since && since !== today()

  const isOnItsWay = () => {
    if (entered.sending.peek()) toast.info('This attendance is being sent. Please wait for the answer.')
    return entered.sending.peek()
  }

  const load = useTask(
    async () => {
      const problem = terms.problem ? terms.problem(chosen) : dayProblem(chosen.date)
      if (problem) return void toast.error(problem, 'Error!')
      const found = await terms.load(chosen)
      // Whoever has chosen something else by now doesn't get this one under its name.
      if (current().choices === choices) enter({ choices, sheet: { ...found, date: chosen.date } })
    },
    { reads: true },
  )
  const submit = useTask(
    async () => {
      const now = await terms.load(chosen)
      const news = newsOf(loaded!, now)
      if (news) {
        if (entered.value.sheet === loaded) enter({ ...entered.value, sheet: { ...now, date: chosen.date } })
        toast.warning(`${news} Your own marks are kept. Check the list and submit it again.`, 'Please check')
        return false
      }
      if ((await terms.record(chosen, withMarks(now, marks), reason)) === false) return false
      const later = Object.entries(entered.value.marks ?? {}).filter(([id, mark]) => mark !== marks?.[id])
      if (!later.length) return enter(isOverdue ? {} : { choices })
      // They are changes of the roll call that has just been stored.
      const stored = await terms.load(chosen).catch(() => withMarks(now, marks))
      enter({ ...entered.value, sheet: { ...stored, date: chosen.date }, marks: Object.fromEntries(later) })
      toast.warning('What you marked while it was being sent is not submitted yet.', 'Please submit again')
      return false
    },
    { entry: entered, wait: 'Please wait for update to happen', done: 'Success ' },
  )

  const remove = useAction({
    ask: asking.toDelete('Nobody will have been absent or present by it.'),
    async run() {
      await terms.remove(loaded!.record!)
      enter({ choices })
    },
    done: ['Deleted!', 'This attendance was never taken.'],
  })

  return {
    chosen,
    rollCall,
    reason,
    /** Marks of an earlier day, taken on that day and never submitted. */
    isOverdue,
    unsaved: entered.unsaved,
    /** Where everybody is there, a roll call has no marks, and counts only once it is recorded all the same. */
    isWaiting: entered.unsaved || (!!loaded?.aList.length && !loaded.pCheck),
    load,
    submit,
    remove,
    /** Another date, class or subject is another roll call: the marks and the warning about replacing were for this one. */
    async choose(change: Partial<Chosen>) {
      const stays = isOnItsWay() || (entered.unsaved && !(await mayDiscard()))
      // Set anew either way, so that the input shows what holds.
      enter(stays ? entered.value : { choices: { ...choices, ...change } })
      return !stays
    },
    /** For what is only said about the roll call. */
    note(change: Partial<Chosen>) {
      enter({ ...current(), choices: { ...choices, ...change } })
    },
    mark(index: number, change: Partial<Line>) {
      const { _id } = rollCall!.aList[index]!
      const before = current().marks
      enter({ ...current(), marks: { ...before, [_id]: { ...before?.[_id], ...change } } })
    },
    explain(reason: string) {
      enter({ ...current(), reason })
    },
    reset() {
      if (!isOnItsWay()) enter({ choices })
    },
    /** Opened again, the dialog is about the page's own day, not about the one that was corrected last. */
    forgetDay() {
      const { date, ...others } = current().choices ?? {}
      enter({ choices: others as Partial<Chosen> })
    },
  }
}
