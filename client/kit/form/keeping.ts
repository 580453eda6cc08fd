import { signal } from '@preact/signals'
import { useContext, useId, useLayoutEffect, useMemo } from 'preact/hooks'
import type { Day } from '../../../contract/days.ts'
import { useEntry } from '../../core/work/entry.ts'
import { Around, useAskFirst } from '../discarding.ts'
import { useFiles } from '../files/underWay.tsx'
import type { Draft } from './draft.ts'
import { Entered, formAbout, type Values } from './entered.ts'

export interface Keeping {
  /**
   * All that a new record is for, beside what the page is about: `[row._id]`. A form on a page needs it where a row or a
   * choice on that page decides it. In a dialog it keeps what was entered
   * beyond the closing, in place of asking first.
   */
  about?: readonly unknown[]
  /** It only chooses what to show, as the filter of a list does: nobody is asked before that is lost. */
  passing?: boolean
}

/** A password doesn't wait for whoever comes to this device next. */
function withoutSecrets(entered: Values, { shown }: Draft) {
  const secrets = shown.filter(({ key, look }) => look.secret && key in entered).map(({ key }) => key)
  return secrets.length
    ? Object.fromEntries(Object.entries(entered).filter(([key]) => !secrets.includes(key)))
    : entered
}

/** Keeps what is entered in a draft beyond its screen, and gives it the record as it is now. Tells too whether something came back unsaved. */
export function useKeeping(draft: Draft, on: (day: Day) => Values | undefined, { about, passing }: Keeping) {
  const inDialog = !!useContext(Around)
  const goes = passing || (inDialog && !about)
  const instance = useId()
  const fields = useMemo(() => draft.shown.map(each => each.key), [])
  // The same on every day.
  const began = useMemo(() => on('2000-01-01'), [])
  const id = began?._id as string | undefined
  const subject = passing ? instance : (about ?? [fields, id ?? (inDialog && began)])
  const isUnsaved = (entered: Values) => !passing && draft.differs(entered, draft.stored.peek())
  const entry = useEntry(
    formAbout(draft.schema, subject),
    (before: ConstructorParameters<typeof Entered> = []) => new Entered(...before),
    ({ values }) => isUnsaved(values.peek()),
    {
      record: id,
      plain: ({ values, base, begun }) => [withoutSecrets(values.peek(), draft), base, begun],
    },
  )
  const { content, sending } = entry
  const entered = content.values
  const files = useFiles(entry.key)
  draft.files = files
  useMemo(() => {
    draft.entry = content
  }, [draft, content])
  const stored = on(draft.day)
  useMemo(() => {
    draft.stored.value = stored ?? {}
  }, [draft, stored])

  const isLoss = () => !sending.peek() && (isUnsaved(entered.peek()) || files.moving.peek().length > 0)
  useAskFirst(goes ? isLoss : undefined)
  useLayoutEffect(
    () => () => {
      // What is being sent has to be there if it doesn't arrive.
      const isOver = goes && !sending.peek()
      if (isOver) files.clear()
      entered.value = isOver ? {} : withoutSecrets(entered.peek(), draft)
    },
    [entered],
  )
  const cameBack = useMemo(() => signal(isUnsaved(entered.peek())), [entered])
  useLayoutEffect(
    () =>
      entered.subscribe(now => {
        if (!Object.keys(now).length) cameBack.value = false
      }),
    [entered],
  )
  return { entry, cameBack: cameBack.value }
}
