/*
 * Gathers what staff can do with one piece of class work: edit it, move it to its next status,
 * summarise it, keep it in the repository or delete it. Edit, summary and deletion act on the
 * Classwork collection, while the status change and the move to the repository are service calls.
 * The status of the record decides which of these are open.
 */
import { Archive, ArrowRightLeft, Pencil, ScrollText } from 'lucide-preact'
import {
  active,
  ClassworkSchema,
  closed,
  draft,
  editedFields,
  repositoryProblem,
  type Classwork as Work,
} from '../../../contract/homework/classwork.ts'
import { backToList } from '../../core/navigation/router.ts'
import { Classwork } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { askToKeep, ItemActions, kept, provided } from '../content/Buttons.tsx'
import { subjectLook } from '../content/classes.ts'
import { notSaved } from './AddWork.tsx'

/**
 * Status moves one way, from draft to active to closed. Any other status, closed included, has no
 * entry and therefore no next step. The optional next text is added to the message after the
 * change.
 */
const steps: Partial<Record<Work['status'], { to: typeof active | typeof closed; name: string; next?: string }>> = {
  [draft]: { to: active, name: 'Active' },
  [active]: {
    to: closed,
    name: 'Closed',
    next: 'Please rate responses if required and summarise for the students.',
  },
}

/**
 * The button stays visible but disabled when there is no next step. The question is built on each
 * render, even then, hence the optional access to the name; run and done may assert the step
 * because they are reached only from an enabled button.
 */
function ChangeStatus({ of }: { of: Work }) {
  // For a draft this is the step to active, which has no next text; the filter in done then leaves
  // that part out instead of printing undefined.
  const step = steps[of.status]
  return (
    <ActionButton
      label="Change Status"
      icon={ArrowRightLeft}
      look="soft"
      disabled={!step}
      ask={asking.sure(`This will change the status of this work to ${step?.name}!`, 'Yes, change it!')}
      run={() => call('clsWorkNotify', step!.to, of._id)}
      done={told => ['Changed!', ['Status has been changed.', told, step!.next].filter(Boolean).join(' ')]}
    />
  )
}

/** What the staff of a class do with its work. */
export function WorkActions({ of }: { of: Work }) {
  // Shared by the Edit and Summary forms, which differ in the fields they offer. Both start from
  // the current record and write to the same one, so each form should list only the fields it is
  // meant to change.
  const update = {
    look: 'soft',
    wide: true,
    schema: ClassworkSchema,
    record: of,
    submit: 'Update Class Work',
    done: ['success', 'Class work Updated'],
    failed: notSaved,
  } as const
  // A summary needs mayFinish and a status of active or closed, so a draft offers none. Text
  // written while the work is active is not shown on the work's page until it is closed. The move
  // to the repository passes through repositoryProblem first, and deleting leads back to the list,
  // since the page would have no record left.
  return (
    <ItemActions>
      <FormButton
        {...update}
        label="Edit"
        icon={Pencil}
        title="Update Class Work"
        fields={editedFields}
        looks={{ subId: subjectLook }}
        save={change => Classwork.update(of._id, change)}
      />
      <ChangeStatus of={of} />
      {of.mayFinish && (of.status === active || of.status === closed) && (
        <FormButton
          {...update}
          label="Summary"
          icon={ScrollText}
          title="Summarize Class Work"
          fields={['workSummDesc']}
          save={change => Classwork.update(of._id, change)}
        />
      )}
      <ActionButton
        label="Move to Repo"
        icon={Archive}
        look="soft"
        ask={provided(repositoryProblem(of), askToKeep())}
        run={() => call('moveclswork', of._id)}
        done={kept}
      />
      <DeleteButton
        run={() => Classwork.remove(of._id)}
        done="Your file has been deleted."
        failed="You are not allowed to delete - "
        after={backToList}
      />
    </ItemActions>
  )
}
