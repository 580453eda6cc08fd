/*
 * Shows one card to its manager, with the buttons that change it, its details and gallery on one
 * side and a preview on the other. The card comes from the SchoolOther cache under state.record
 * once the subscription is ready. Its pictures are separate records, read once in Workbench and
 * handed both to the content form, where they can be chosen, and to the gallery. The preview uses
 * the same CardTile and CardPage as the readers' pages.
 */
import { GalleryVerticalEnd } from 'lucide-preact'
import { dayAt } from '../../../contract/days.ts'
import { type EventCard, picturesIn } from '../../../contract/planning/cards.ts'
import { backToList } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { aurl, ldate } from '../../core/school/helpers.ts'
import { ImageOther, SchoolOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NotThere } from '../../kit/states.tsx'
import { CardPage, CardTile } from './CardFaces.tsx'
import { AddPictures, EditContent, EditWriteUp, type Pictures } from './CardForms.tsx'

/** One card with its gallery, beside what its readers will see. */
export default function EventMngOne() {
  const asked = useSubscription('schoolsotherevent', state.school, state.record)
  // The search gives a list, so card is undefined when nothing matches, and the checks below have
  // to allow for that.
  const [card] = SchoolOther.find({ type: 'sklevent', _id: state.record ?? '' })
  // Both conditions are needed: a card may be in the cache before the subscription is ready, and a
  // ready subscription may bring no card. In either case NotThere is given the subscription.
  return (
    <Page
      title="Manage & Showcase Events and OnBoarding Information in School"
      icon={GalleryVerticalEnd}
      about={asked.ready && card && `Working with : ${card.intRef}`}
      wide
    >
      {asked.ready && card ? <Workbench of={card} /> : <NotThere of={asked} />}
    </Page>
  )
}

function Workbench({ of }: { of: EventCard }) {
  // Oldest pictures first. The search goes by the parentId that AddPictures sets, so an added
  // picture turns up in the gallery and among the choices of EditContent.
  const pictures = picturesIn(ImageOther.find({ parentId: of._id }, { sort: { creationDt: 1 } }))
  // After a deletion this page has no card left to show, hence backToList. The preview's tile gets
  // no onRead, unlike the tiles of the reading list.
  return (
    <>
      <div class="flex flex-wrap gap-2">
        <EditContent of={of} pictures={pictures} />
        <EditWriteUp of={of} />
        <AddPictures of={of} />
        <DeleteButton
          warning="You won't be able to revert this!"
          run={() => SchoolOther.remove(of._id)}
          done="Card has been deleted."
          after={backToList}
        />
      </div>
      <div class="grid grid-cols-1 items-start gap-4 md:grid-cols-2">
        <div class="grid grid-cols-1 gap-4">
          <Card title="Details">
            <Details
              of={[
                ['Title : ', of.cardTitle],
                ['Type : ', of.subtype],
                of.subtype === 'OnBoarding' && ['For : ', of.targetFor],
                ['Created Dt : ', ldate(of.createdDt)],
                ['Modified Dt : ', ldate(of.modiDt)],
              ]}
            />
          </Card>
          <Gallery of={pictures} />
        </div>
        <section class="grid grid-cols-1 gap-3">
          <h2 class="font-semibold">Preview</h2>
          <div class="max-w-72">
            <CardTile of={of} />
          </div>
          <CardPage of={of} />
        </section>
      </div>
    </>
  )
}

/**
 * With no pictures the inner div has no children, and empty:hidden then removes it together with
 * its top margin. The day is formatted only when creationDt is there.
 */
const Gallery = ({ of }: { of: Pictures }) => (
  <Card title="Image Gallery">
    <p class="text-base-content/70 text-sm">
      Keep Image dimensions same in a Gallery e.g-640x400. Keep the image size small
    </p>
    <div class="mt-3 flex flex-wrap gap-3 empty:hidden">
      {of.map(({ small, filename, caption, creationBy, creationDt }) => (
        <figure key={small} class="wrap-anywhere w-25 text-xs">
          <img src={aurl(small)} alt={filename} class="mb-1 size-25 rounded-field object-cover" />
          <figcaption>
            <b class="block">{caption}</b>
            {creationBy} <span class="whitespace-nowrap">{creationDt && dayAt(creationDt)}</span>
          </figcaption>
        </figure>
      ))}
    </div>
  </Card>
)
