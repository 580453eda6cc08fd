/*
 * Draws the row of buttons that change one plan. Each button pairs a question with a server call,
 * and a call carries the plan's id and school. What is offered hangs on the status: a final plan
 * gets progress and sharing, a draft gets whatever the caller passes as children, and both can
 * change status or be deleted.
 */
import { ArrowUp, Eye, EyeOff, ThumbsDown, ThumbsUp } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { type Plan, progresses } from '../../../contract/planning/plans.ts'
import { call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'

interface Props {
  of: Plan
  /** Pictures without words. */
  bare?: boolean
  /** What else can be done to a draft. */
  children?: ComponentChildren
}

/**
 * Stands outside the component because the question is the same for each plan; the chosen value
 * reaches the button's run as its argument.
 */
const askProgress = asking.radio('Progress!', progresses, {
  text: 'Enter progress made:',
  missing: 'You need to give progress status!',
})

/**
 * The old progress is renamed to before, so that it can't be mixed up with the newly chosen one:
 * planProgressChg gets both. Children are dropped once the plan is final, which is how an edit
 * button handed in here vanishes on release.
 */
export function PlanActions({ of: { _id, schoolId, status, share, progress: before }, bare, children }: Props) {
  // The calls for status and sharing send the value as it stands now, not the wanted one, while
  // the done words name the opposite: a final plan sends 'final' and reports 'Draft'.
  const isFinal = status === 'final'
  // Spread into each button first, so that a later prop wins; the delete button uses this to put
  // text-error before the shared class. The const assertion keeps 'ghost' a literal type instead
  // of a plain string.
  const face = { bare, look: 'ghost', class: bare ? '' : 'px-2' } as const
  return (
    <>
      <ActionButton
        {...face}
        label="Chg Status"
        icon={isFinal ? ThumbsDown : ThumbsUp}
        ask={
          isFinal
            ? asking.sure('Change to Draft Mode', 'Yes, change it')
            : asking.sure(
                share ? 'Once released it is Final, and the class sees it again' : 'Once released it is Final',
                'Yes, make it final',
              )
        }
        run={() => call('planStatusChg', _id, schoolId, status)}
        done={isFinal ? 'Draft' : 'Final'}
        failed="Error Changing Status - "
      />
      {isFinal ? (
        <>
          <ActionButton
            {...face}
            label="Progress"
            icon={ArrowUp}
            ask={askProgress}
            run={progress => call('planProgressChg', _id, schoolId, progress, { progress: before })}
            done="Status Changed to Released"
            failed="Error Changing progress - "
          />
          <ActionButton
            {...face}
            label="Show/Hide"
            icon={share ? EyeOff : Eye}
            ask={
              share
                ? asking.sure('Hide this plan from class', 'Yes, hide it')
                : asking.sure('Share this plan to class', 'Yes, share it')
            }
            run={() => call('planShareChg', _id, schoolId, share)}
            done={share ? 'Hidden' : 'Shared'}
            failed="Error - "
          />
        </>
      ) : (
        children
      )}
      <DeleteButton
        {...face}
        class={`text-error ${face.class}`}
        label="Del"
        warning="Once deleted you will not be able to recover"
        run={() => call('planDelete', _id, schoolId)}
        done="Deleted"
        failed="Error Deleting - "
      />
    </>
  )
}
