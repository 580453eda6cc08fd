/*
 * Edits one stored gallery, found by state.record, with the same draft, fields and schema that a
 * new gallery uses.
 */
import { state } from '../../core/person/state.ts'
import { ImageGallery } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Arrived } from '../../kit/states.tsx'
import { GalleryPage, useGalleryForm } from './GalleryForm.tsx'

/** Changes the chosen gallery. */
export default function ImgUpd1() {
  // The same subscription as in the list of imgUpd, so one record is picked from it by findOne.
  const asked = useSubscription('imagesgalleryS')
  return (
    <GalleryPage title="Update Image Gallery">
      <Arrived of={asked} rows={6}>
        <RecordForm
          {...useGalleryForm()}
          record={ImageGallery.findOne(state.record)}
          save={(change, { _id }) => ImageGallery.update(_id, change)}
          submit="Update"
        />
      </Arrived>
    </GalleryPage>
  )
}
