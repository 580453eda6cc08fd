import { ResGallery } from '../../core/service/caches.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { resourceForm } from './ResourceForm.tsx'

/** Changes what a resource is, never whom it is for. */
export default function EditResource({ id }: { id: string }) {
  const stored = ResGallery.findOne(id)
  return (
    <Page title="Edit Resource">
      <RecordForm
        {...resourceForm('descs', 'descl', 'imageLink')}
        // A pasted link stands in both fields, and is no attachment.
        record={stored && stored.attachURL === stored.lurl ? { ...stored, attachURL: undefined } : stored}
        save={(change, { _id }) => ResGallery.update(_id, change)}
      />
    </Page>
  )
}
