import { listFields, numberIn, type Resource, ResourceSchema } from '../../../contract/quizzes/resources.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ResGallery } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { NoData } from '../../kit/states.tsx'

/** What all forms of a resource have in common. These fields stand above its link and its file. */
export function resourceForm(...fields: (keyof typeof ResourceSchema.entries)[]) {
  const title = _('loadResourceStudent_1', 'You can paste a link or load a resource')
  return {
    schema: ResourceSchema,
    fields: { '': fields, [title]: ['lurl', 'attachURL'] },
    leads: { [title]: !allowed(['admin']) && 'It shows at once, and only administrators can change or delete it.' },
    submit: 'Update',
  } as const
}

interface Props {
  title: string
  rType: Extract<Resource['rType'], 'student' | 'staff'>
  /** The id of the person's record. */
  to: string | undefined
}

/** A new resource for one student or one employee. */
export const PersonalResource = ({ title, rType, to }: Props) => (
  <Page title={title}>
    {to ? (
      <RecordForm
        {...resourceForm('descs', 'descl')}
        about={[to]}
        stamp={{ schoolId: state.school, rType, [listFields[rType]!]: [numberIn(to)] }}
        save={resource => ResGallery.insert(resource)}
      />
    ) : (
      <NoData>Nobody is chosen.</NoData>
    )}
  </Page>
)
