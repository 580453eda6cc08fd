/*
 * Shows one homework of the school's repository in a panel, with buttons to copy it to a class in
 * two ways or to delete it. The id leads to a subscription that brings the record and to the cache
 * from which it is read; the panel closes after a deletion, when there is nothing left to show.
 */
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { SchlHomeWork } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { CopyButton, ItemActions } from '../content/Buttons.tsx'
import { topicLines } from '../content/Facts.tsx'
import { ModelAnswer, Task } from '../HomeWorkParts.tsx'

/** Homework that the school keeps, to read and to copy into a class. */
export default function SchlHomeWorkDisp({ id }: { id: string }) {
  const asked = useSubscription('schlHomeWorkOne', state.school, id)
  // The cache may hold this record already from a list, with only a part of its fields.
  const item = SchlHomeWork.findOne(id)
  // The title can come from such a partial record at once, but the body also waits for
  // asked.ready, so that the task and the answer aren't drawn half filled. Until then, or if no
  // record is found, Missing speaks for the subscription.
  return (
    <Page title={item?.shortDesc ?? _('clsGroup_2', 'Homework')}>
      {item && asked.ready ? (
        <>
          <ItemActions>
            <CopyButton
              label={_('schlHomeWorkDisp_1', 'Copy to Class Online Assignment')}
              of={item}
              method="moveSchlHomeWork"
            />
            <CopyButton label={_('schlHomeWorkDisp_2', 'Copy to Class Flip Learn')} of={item} method="movetoClsWork" />
            <DeleteButton
              label={_('schlHomeWorkDisp_3', 'Delete')}
              run={() => call('delschlhomeworkid', item._id)}
              after={() => slidePanel.closePanel()}
            />
          </ItemActions>
          <Details of={topicLines(item)} />
          <Task of={item} />
          <Card title={_('schlHomeWorkDisp_11', 'Answer & Solution')}>
            <ModelAnswer of={item} />
          </Card>
        </>
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}
