import { createContext } from 'preact'
import { useContext, useLayoutEffect, useRef } from 'preact/hooks'
import { ask } from '../core/work/notices.ts'

/** A dialog takes its form with it, so it asks before it closes over something unsaved. */

export const mayDiscard = () =>
  ask({
    title: 'Discard what you entered?',
    text: 'It has not been saved.',
    confirm: 'Discard',
    cancel: 'Keep editing',
    danger: true,
  }).then(answer => !!answer)

/** The dialog around: its forms, of which each tells whether it holds something unsaved, and the way to close it if the person agrees. */
export const Around = createContext<{ forms: Set<() => boolean>; close(): Promise<boolean> } | undefined>(undefined)

/** Makes the dialog around it ask first for as long as `isUnsaved` says so. */
export function useAskFirst(isUnsaved: (() => boolean) | undefined) {
  const forms = useContext(Around)?.forms
  const newest = useRef(isUnsaved)
  newest.current = isUnsaved
  useLayoutEffect(() => {
    if (!forms) return
    const unsaved = () => !!newest.current?.()
    forms.add(unsaved)
    return () => void forms.delete(unsaved)
  }, [forms])
}

/** The same for what is entered in a dialog outside of a form, as a component to put into that dialog. */
export function AskFirst({ when }: { when: boolean }) {
  useAskFirst(() => when)
  return null
}
