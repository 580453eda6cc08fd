import { NewGallery } from './GalleryForm.tsx'

/** A new gallery for chosen students or classes. */
export default function ImgIns() {
  return <NewGallery />
}
