import { state } from '../../core/person/state.ts'
import { ImageGallery } from '../../core/service/caches.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { GalleryPage, newGallery, useGalleryForm } from './GalleryForm.tsx'

/** A new gallery for chosen students or classes. */
export default function ImgIns() {
  return (
    <GalleryPage title="Create Image/Video Gallery">
      <RecordForm
        {...useGalleryForm()}
        start={newGallery}
        stamp={{ sklid: state.school }}
        save={gallery => ImageGallery.insert(gallery)}
        submit="Send"
      />
    </GalleryPage>
  )
}
