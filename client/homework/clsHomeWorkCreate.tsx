/*
 * Creates homework for the class in context with the form from homeWorkForm. School and class are
 * stamped on the record rather than asked for, the item is inserted into ClassHomeWork, and the
 * list of homework opens afterwards.
 */
import { NotebookPen } from 'lucide-preact'
import { go } from '../core/navigation/router.ts'
import { state } from '../core/person/state.ts'
import { formatcls } from '../core/school/helpers.ts'
import { ClassHomeWork } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { homeWorkForm } from './homeWorkForm.ts'

/**
 * Starting values that the form shows. It stands outside the component, so the same object is
 * passed on each render.
 */
const start = { evaluated: false, reuse: true }

/** New homework for the class in context. It begins hidden, and without dates. */
export default function ClsHomeWorkCreate() {
  // The stamp spells schoolID and classId differently; the homework list looks for classId, so
  // that spelling has to stay.
  return (
    <Page title={_('clsHomeWorkCreate_1', 'Content Creation')} icon={NotebookPen} about={formatcls(state.class)}>
      <Card>
        <RecordForm
          {...homeWorkForm()}
          about={[state.class]}
          start={start}
          stamp={{ schoolID: state.school, classId: state.class }}
          save={item => ClassHomeWork.insert(item)}
          after={() => go('/clsHomeWorkList')}
        />
      </Card>
    </Page>
  )
}
