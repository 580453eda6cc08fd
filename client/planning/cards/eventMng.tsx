/*
 * Lists the cards of one school for those who manage them, shown and hidden alike, and lets them
 * add, open or delete one. The subscription brings the records, the SchoolOther cache is searched
 * for them, and each is drawn as a ManagedCard. Editing happens on another page, reached with the
 * card's _id as record.
 */
import { GalleryVerticalEnd, Pencil, Plus } from 'lucide-preact'
import { cardProblem, type EventCard, SchlEventCard } from '../../../contract/planning/cards.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Page } from '../../kit/Page.tsx'

export default function EventMng() {
  // The same school is used for the subscription, the new card and the search, so a card added
  // here belongs to the list below.
  const schoolID = state.school
  const asked = useSubscription('schoolsother', schoolID, 'sklevent')
  // The type is set after the entered values are spread, so nothing entered can replace it.
  // Without it the new card would not match the search for 'sklevent'.
  const add = (
    <FormButton
      label="Add"
      icon={Plus}
      title="Add School Event or Onboarding Information to Share"
      stays
      schema={SchlEventCard}
      fields={['intRef', 'cardTitle', 'subtype', 'targetFor']}
      start={{ schoolID }}
      refuse={cardProblem}
      save={card => SchoolOther.insert({ ...card, type: 'sklevent' })}
    />
  )
  return (
    <Page
      title="Manage & Showcase Events and OnBoarding Information in School"
      icon={GalleryVerticalEnd}
      actions={add}
      wide
    >
      <Cards of={SchoolOther.find({ type: 'sklevent', schoolID })} asked={asked} empty="No Data">
        {card => <ManagedCard of={card} />}
      </Cards>
    </Page>
  )
}

function ManagedCard({ of }: { of: EventCard }) {
  const edit = () => go(linkTo('/eventmngone', { record: of._id }))
  // A card whose showHide is not set counts as hidden. The target is a row only for the subtype
  // 'OnBoarding'; for others the condition leaves false in its place.
  return (
    <RecordCard
      title={of.intRef}
      status={of.showHide ? <Badge tone="good">Shown</Badge> : <Badge>Hidden</Badge>}
      actions={
        <>
          <FaceButton label="Edit" icon={Pencil} look="ghost" onClick={edit} />
          <DeleteButton
            warning="You won't be able to revert this! Images reference will also be lost."
            run={() => SchoolOther.remove(of._id)}
          />
        </>
      }
    >
      <p>{of.cardTitle}</p>
      <Details of={[['Type: ', of.subtype], of.subtype === 'OnBoarding' && ['For: ', of.targetFor]]} />
    </RecordCard>
  )
}
