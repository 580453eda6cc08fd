import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { ImageGallery } from '../../core/service/caches.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { GalleryPage, newGallery, useGalleryForm } from './GalleryForm.tsx'

/** A new gallery for the class in context. */
export default function ImgInsCls() {
  return (
    <GalleryPage title="Create Image/Video Gallery" about={formatcls(state.class)}>
      <RecordForm
        {...useGalleryForm()}
        fields={['show', 'imggalDesc', 'imglist']}
        start={newGallery}
        stamp={{ etype: 'Class', imgid: [state.class], sklid: state.school }}
        save={gallery => ImageGallery.insert(gallery)}
        submit="Send"
      />
    </GalleryPage>
  )
}
