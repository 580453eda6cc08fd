/*
 * Lists the school's galleries as cards, the latest created first, with ways to add, delete and
 * change them. The cards are read from the ImageGallery cache, while the subscription's handle
 * goes to Cards beside them. Select leads to the address under which imgUpd1 edits the record.
 */
import { Images, Plus } from 'lucide-preact'
import { linkTo } from '../../core/navigation/addresses.ts'
import { state } from '../../core/person/state.ts'
import { ImageGallery } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Page } from '../../kit/Page.tsx'

/** All the school's galleries. */
export default function ImgUpd() {
  // Takes no student or class, unlike 'imagesgallery' in the galleries that are shown to them.
  const asked = useSubscription('imagesgalleryS')
  const add = (
    <a class="btn btn-primary" href="/imggalins">
      <Plus size={18} /> Add
    </a>
  )
  // A gallery that is not shown still gets its card here, marked Hidden, since the query filters
  // by school only.
  return (
    <Page title={_('imgUpd_h', 'Image Gallery List')} icon={Images} actions={add}>
      <Cards of={ImageGallery.find({ sklid: state.school }, { sort: { creationDate: -1 } })} asked={asked}>
        {({ _id, imggalDesc, etype, imgid, show }) => (
          <RecordCard
            title={imggalDesc}
            status={!show && <Badge>Hidden</Badge>}
            actions={
              <>
                <DeleteButton run={() => ImageGallery.remove(_id)} />
                <a class="btn btn-ghost" href={linkTo('/imggalupdone/:id', _id)}>
                  Select
                </a>
              </>
            }
          >
            <p class="line-clamp-3">
              {etype} - {imgid.join(', ')}
            </p>
          </RecordCard>
        )}
      </Cards>
    </Page>
  )
}
