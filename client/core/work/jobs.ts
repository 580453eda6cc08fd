import { type Action, asking, useAction } from './actions.ts'

/** Work on all records of the school that its office starts from a menu. */
export interface Job extends Pick<Action, 'inParts'> {
  /** Jobs of one name run once at a time, whichever menu started them. */
  name: string
  run: () => Promise<void>
  /** Said while it runs: the title and the text. */
  wait?: readonly [string, string]
  done: string
  /** The person reads first what it does. */
  isShownFirst?: boolean
}

export const useJob = (job: Job, title: string, text: string) =>
  useAction({ ...job, ask: asking.sure(text, 'Start', title) })
