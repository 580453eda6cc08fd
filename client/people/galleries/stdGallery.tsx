/*
 * Draws the gallery page of the student in state, using galleryFor for the items and Gallery for
 * the grid. No captions are asked for, so titles stay out of the text under the tiles.
 */
import { Images } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Gallery, galleryFor } from './Gallery.tsx'

/** The pictures and videos that the school shows to the student in context. */
export default function StdGallery() {
  // Only Missing uses this handle, when there is nothing to show.
  const asked = useSubscription('imagesgallery', state.student)
  const shown = galleryFor(state.student)
  return (
    <Page title={_('stdGallery_0', 'Gallery')} icon={Images}>
      {shown.length ? <Gallery of={shown} /> : <Missing of={asked}>{_('stdGallery_2', 'No Gallery')}</Missing>}
    </Page>
  )
}
