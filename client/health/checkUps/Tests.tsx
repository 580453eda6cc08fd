/*
 * Shows a student's check-ups twice: the newest five with their full findings, then every one as a
 * dated row that opens the side panel. Both sections draw on a single sorted query, so they can't
 * disagree about the order. Findings are shown unsigned here, without the lines on who wrote the
 * record.
 */
import { ExternalLink } from 'lucide-preact'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ldate } from '../../core/school/helpers.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { Cards } from '../../kit/Cards.tsx'
import { Card } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Section } from '../events/EventCard.tsx'
import { noneOf } from '../none.ts'
import { Findings } from './Findings.tsx'

/**
 * Passes just the id, so the panel has to look up the record itself.
 */
const select = (id: string) => slidePanel.showPanel('MedicalShow1', { id })

/** A student's check-ups: the latest in full, and all by their dates. */
export function Tests({ of: studentID }: { of: string }) {
  const asked = useSubscription('studentotherMed', studentID)
  // Sorted newest first, which the slice below relies on: of seven check-ups the first section
  // shows the five latest in full, and the second lists all seven, those five included.
  const all = StudentOther.find({ msgType: 'MedicalDiary', studentID }, { sort: { creationDate: -1 } })
  // Covers loading as well as a student without any check-up; Missing gets the subscription to
  // tell them apart. Returning here also means that neither section heading appears above an empty
  // list.
  if (!all.length) return <Missing of={asked}>{noneOf('tests', studentID)}</Missing>
  return (
    <>
      <Section title={_('MedicalShow_0', 'Medical Test Info - Latest 5')}>
        <Cards of={all.slice(0, 5)} asked={asked}>
          {each => (
            <Card>
              <Findings of={each} />
            </Card>
          )}
        </Cards>
      </Section>
      <Section title={_('MedicalShow_1', 'Medical Test Info - All')}>
        <Cards of={all} asked={asked}>
          {({ _id, creationDate }) => (
            <div class="card-box flex items-center justify-between py-1!">
              {ldate(creationDate)}
              <FaceButton
                label={_('MedicalShow_2', 'Select')}
                icon={ExternalLink}
                look="ghost"
                onClick={() => select(_id)}
              />
            </div>
          )}
        </Cards>
      </Section>
    </>
  )
}
