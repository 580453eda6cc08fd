import { state } from '../../core/person/state.ts'
import { NewGallery } from './GalleryForm.tsx'

/** A new gallery for the class in context. */
export default function ImgInsCls() {
  return <NewGallery of={state.class} />
}
