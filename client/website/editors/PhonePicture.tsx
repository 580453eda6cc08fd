/*
 * Finds the picture entered for phones among the stored copies in the repository and offers the
 * 'imageLoadM' copy of the same picture instead. The entered value and the stored sources both
 * pass through wholeAddress before they are compared, so both are in the same form.
 */
import type { SklWeb } from '../../../contract/website/webPage.ts'
import { wholeAddress } from '../../core/navigation/links.ts'
import { ImagesC } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Button } from '../../kit/Button.tsx'
import { copiesOf } from '../../kit/files/stored.ts'
import type { Draft } from '../../kit/form/draft.ts'

/** Offers the copy that fits a phone of a picture from the repository, where another one is entered for phones. */
export function PhonePicture({ draft }: { draft: Draft }) {
  useSubscription('filerepC')
  const entered = wholeAddress((draft.values as Partial<SklWeb>).sklMainImgS ?? '')
  const is = (src: string) => wholeAddress(src) === entered
  // Each group holds the copies of one picture; the group that contains the entered address is the
  // one wanted.
  const copies = ImagesC.find()
    .flatMap(({ attachURL = [] }) => copiesOf(attachURL))
    .find(copies => copies.some(copy => is(copy.src)))
  const fitting = copies?.find(copy => copy.directive === 'imageLoadM')
  // Right after the button is pressed the fitting copy is the entered one, so the offer goes away
  // by itself.
  if (!fitting || is(fitting.src)) return null
  return (
    <div class="alert alert-soft flex flex-wrap items-center justify-between">
      Phones would show only a part of “Main Image(Small)”.
      <Button look="soft" onClick={() => draft.enter('sklMainImgS', wholeAddress(fitting.src))}>
        Take its copy of 640x400
      </Button>
    </div>
  )
}
