import { NotebookPen } from 'lucide-preact'
import { ClassHomeWork } from '../core/caches.ts'
import { go } from '../core/router.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card } from '../kit/Page.tsx'
import { ItemPage } from './content/ItemPage.tsx'
import { homeWorkForm } from './homeWorkForm.ts'

export default function ClsHomeWorkEdit() {
  const asked = useSubscription('classHomeWorkOne', state.sklweb, state.ssele)
  return (
    <ItemPage
      title={_('clsHomeWorkCreate_1', 'Content Creation')}
      icon={NotebookPen}
      of={ClassHomeWork.findOne(state.ssele)}
      asked={asked}
      list="/clsHomeWorkList"
    >
      {item => (
        <Card>
          <RecordForm
            {...homeWorkForm()}
            record={item}
            save={async change => {
              await ClassHomeWork.update(item._id, change)
              go('/clsHomeWorkList')
            }}
          />
        </Card>
      )}
    </ItemPage>
  )
}
