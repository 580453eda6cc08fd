/*
 * Takes a form's draft through one submit, from finished uploads to the saved record. The steps
 * run strictly in order: the form's own checks, the schema's, `refuse`, the question of `ask`,
 * then `save`. Each may end the attempt, so nothing is sent before all have passed. Reasons land
 * in the draft's problems, from which the fields show them, and focus goes to the first.
 */
import type { Problem } from '../../../contract/check.ts'
import type { Doc } from '../../../contract/collections.ts'
import type { Schema } from '../../../contract/fields.ts'
import { type Entry, useDisplay } from '../../core/work/entry.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { type Draft, sayingOf } from './draft.ts'
import type { Entered } from './entered.ts'
import type { FormProps } from './RecordForm.tsx'
import { faultsIn, inOneSentence, lackingIn, ready } from './ready.ts'
import { notAllSaved, saving } from './saving.ts'

type Sending = Pick<
  FormProps<Schema, Doc>,
  'record' | 'stamp' | 'precheck' | 'refuse' | 'ask' | 'save' | 'after' | 'done' | 'failed' | 'isShownFirst' | 'along'
> & { entry: Entry<Entered>; reads: boolean | undefined }

/** What a submit does: wait for uploads, check, mark what is wrong, save. */
export function useSend(
  draft: Draft,
  form: { current: HTMLFormElement | null },
  { record, entry, stamp, precheck, refuse, ask, save, after: next, ...task }: Sending,
) {
  const complain = (told: Record<string, string>) => {
    draft.complain(told)
    // Focus waits for a later turn, because the `.problem` elements it looks for are drawn only
    // after the draft's problems have changed.
    setTimeout(() => focusProblem(form.current))
  }
  /** Marks and says it all at once: the form's own reasons, and what the schema will want besides. */
  const objects = (refused: Partial<Record<string, string>> = {}, problems: () => Problem[] = () => []) => {
    // A check may name a field with an empty or undefined reason, which counts as no objection.
    const reasons = Object.entries(refused).filter((reason): reason is [string, string] => !!reason[1])
    if (!reasons.length) return false
    // The schema's faults are worked out only once the form itself refuses, and a path that has
    // its own reason isn't reported twice.
    const others = problems().filter(({ path }) => !refused[path])
    complain({ ...sayingOf(others), ...Object.fromEntries(reasons) })
    const texts = new Set([
      ...reasons.map(([, text]) => text),
      ...(others.length ? [inOneSentence(draft, others)] : []),
    ])
    // "Enter a name." and "Choose a class." become "Enter a name. Choose a class"; the set has
    // already dropped equal texts.
    toast.error(Array.from(texts, text => text.replace(/\.$/, '')).join('. '), 'Error!')
    return true
  }
  const display = useDisplay()
  const work = async () => {
    const isShown = display()
    if (!(await draft.files.settled())) return false
    draft.problems.value = {}
    const isUpdate = !!record
    const refused = { ...precheck?.(draft.record.peek()), ...lackingIn(draft, isUpdate) }
    if (objects(refused, () => faultsIn(draft, isUpdate))) return false
    // Taken before the waits below, so that `draft.saved` gets what was sent and not what was
    // typed meanwhile.
    const entered = draft.entered.peek()
    const { sent, after, was, problems } = ready(draft, isUpdate, stamp)
    if (problems) {
      complain(sayingOf(problems))
      throw new Error(inOneSentence(draft, problems))
    }
    if (objects(refuse?.(after as never))) return false
    const question = ask?.(after as never, record!)
    if (question && !(await question())) return false
    // Only an explicit false stops here; a `save` that returns nothing counts as done.
    if ((await save(sent as never, record!, was)) === false) return false
    draft.saved(entered, after, entry.content)
    // Changes typed during the save keep `next` from running, and the warning is shown instead.
    if (draft.differs(entry.content.values.peek(), after)) toast.warning(notAllSaved)
    else if (isShown()) next?.()
  }
  return useTask(work, { ...saving, ...task, entry })
}

/** Brings the person to the first thing that is wrong. */
function focusProblem(form: HTMLFormElement | null) {
  const problem = form?.querySelector('.problem')
  // The id of the text below a field, such as "f1-name-said", gives that of its input, "f1-name".
  // Where no element has it, the first control of the field is used.
  const input = document.getElementById(problem?.parentElement?.id.replace(/-said$/, '') ?? '')
  const first = problem?.closest('.field')?.querySelector<HTMLElement>('input, select, textarea, button')
  ;(input ?? first)?.focus()
}
