/*
 * Changes an existing homework record. The subscription asks for the record that `state.record`
 * names, the cache read hands it to ItemPage, and the form starts from it. Saving updates the
 * cache entry under the item's own `_id`, and the `after` step goes back to the list of homework.
 */
import { NotebookPen } from 'lucide-preact'
import { go } from '../core/navigation/router.ts'
import { state } from '../core/person/state.ts'
import { ClassHomeWork } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card } from '../kit/Page.tsx'
import { ItemPage } from './content/ItemPage.tsx'
import { homeWorkForm } from './homeWorkForm.ts'

export default function ClsHomeWorkEdit() {
  const asked = useSubscription('classHomeWorkOne', state.school, state.record)
  return (
    <ItemPage
      title={_('clsHomeWorkCreate_1', 'Content Creation')}
      icon={NotebookPen}
      of={ClassHomeWork.findOne(state.record)}
      asked={asked}
    >
      {item => (
        <Card>
          <RecordForm
            {...homeWorkForm()}
            record={item}
            save={change => ClassHomeWork.update(item._id, change)}
            after={() => go('/clsHomeWorkList')}
          />
        </Card>
      )}
    </ItemPage>
  )
}
