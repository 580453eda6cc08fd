/*
 * Inserts a new resource for an audience chosen in the form. The same component serves two routes:
 * the general one offers the form as it is, while the one for a class limits the choices to
 * students and that class, and starts with the class filled in. Before saving, the chosen audience
 * is checked for an empty list of recipients.
 */
import { FolderOpen } from 'lucide-preact'
import { audiences, listFields, nobodyChosen } from '../../../contract/quizzes/resources.ts'
import { routeName } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { ResGallery } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { HiddenNote } from '../../kit/HiddenNote.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { resourceForm } from './ResourceForm.tsx'

/** Among the pages of a class, a resource is for that class or for students. */
const inClass = (classId: string | undefined) => ({
  rType: { choices: audiences.filter(({ value }) => value === 'student' || (value === 'class' && classId)) },
  typeIdClass: { choices: classId ? [{ value: classId, label: formatcls(classId) }] : [] },
})

/** A new resource for any audience. */
export default function Resource() {
  // The route's name alone tells the two uses apart, so it has to match the path in the route
  // table.
  const forClass = routeName() === 'resupd5cls'
  return (
    <Page
      title={_('resource_1', 'Resource Insert')}
      icon={FolderOpen}
      classMenu={forClass}
      about={forClass && formatcls(state.class)}
    >
      {forClass && <HiddenNote of="classResources" />}
      <Card>
        <RecordForm
          {...resourceForm('rType', 'typeIdClass', 'typeIdStudent', 'typeIdStaff', 'descs', 'descl', 'imageLink')}
          about={[forClass && state.class]}
          looks={forClass ? inClass(state.class) : undefined}
          start={{ typeIdClass: forClass && state.class ? [state.class] : [] }}
          stamp={{ schoolId: state.school }}
          refuse={resource => {
            // An audience without an entry in listFields needs no recipients and passes. For the
            // others a missing or empty list is refused, with the message at that very field.
            const field = listFields[resource.rType]
            return field && !resource[field]?.length ? { [field]: nobodyChosen } : undefined
          }}
          save={resource => ResGallery.insert(resource)}
          submit={_('clsQuizMainListStd_96', 'Insert')}
        />
      </Card>
    </Page>
  )
}
