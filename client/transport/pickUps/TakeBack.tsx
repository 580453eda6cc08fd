import { Undo2 } from 'lucide-preact'
import type { Passage } from '../../../contract/transport/pickUps.ts'
import { transportOffice } from '../../../contract/transport/roles.ts'
import { allowed } from '../../core/person/session.ts'
import { StudentAbs } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'

/** For what was recorded of the wrong child: whoever did it, and the office, can say that it was never so. */
export const TakeBack = ({ of: { _id, info, creationId } }: { of: Passage }) =>
  creationId === account.value || allowed(transportOffice) ? (
    <DeleteButton
      bare
      toast
      icon={Undo2}
      label={`Take back “${info}”`}
      ask={asking.toDelete(`“${info}” goes from the record, also for the family.`, 'Yes, take it back!')}
      done="Taken back."
      run={() => StudentAbs.remove(_id)}
    />
  ) : null
