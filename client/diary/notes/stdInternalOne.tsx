/*
 * Shows one year's internal reviews of a student to the school team. The page looks up the year's
 * record by the id in the address, and Year turns its reviews into rating rows that feed both the
 * average chart and the summary table. The trend chart is made from the reviews themselves, for
 * the area that the reader picks. Below these stands each review in full, with a delete button for
 * admins.
 */
import { useSignal } from '@preact/signals'
import { formatDay } from '../../../contract/days.ts'
import type { ReviewEntry, StudentReviewYear } from '../../../contract/diary/studentNotes.ts'
import { withId } from '../../../contract/words.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { StudentAppr, StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Choice } from '../../kit/Choice.tsx'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Details } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Table, TwoLines } from '../../kit/Table.tsx'
import { Named } from '../../kit/whose.tsx'
import { BadgePicture, Verdict } from '../given/GivenParts.tsx'
import { AttachedFiles, TeamPage } from './NoteParts.tsx'
import { averageChart, ratingRows, trendAreas, trendChart } from './ratings.ts'

/** A year of a student's reviews: the ratings by subject, how they moved, and each review in full. */
export default function StdInternalOne() {
  // The request names the record alone, whereas the lookup also demands the student. A record that
  // arrives but belongs to someone else therefore ends in Missing, like one that was not found.
  const asked = useSubscription('studentotherS', state.record)
  // The header names the student in context: no other's reviews stand under it.
  const year = StudentOther.findOne({ _id: state.record, msgType: 'InternalDiary', studentID: state.student })
  // The key gives each year its own Year component. Without it, a trend area chosen for one year
  // would stay chosen when another year takes its place.
  return (
    <TeamPage title={_('stdInternalOne_0', 'Internal Review Details- only visible to school team')}>
      {year ? <Year key={year._id} of={year} /> : <Missing of={asked} />}
    </TeamPage>
  )
}

function Year({ of: { reviews, currYear } }: { of: StudentReviewYear }) {
  // Undefined until an area is picked, and until then no trend chart is drawn. The choice lives as
  // long as this component is mounted.
  const area = useSignal<string | undefined>(undefined)
  // Chart and table get the same rows, so an average in the chart agrees with the one in the
  // table.
  const rows = ratingRows(reviews)
  return (
    <>
      <Card>
        <Chart of={averageChart(rows)} />
      </Card>
      <Card>
        <Choice
          label={_('stdInternalOne_1', 'Select Trend Report Area')}
          placeholder="Select One"
          options={trendAreas(reviews)}
          value={area.value}
          onValue={chosen => (area.value = chosen)}
        />
        {area.value && <Chart of={trendChart(reviews, area.value)} />}
      </Card>
      <Card title={`${_('stdInternalOne_2', 'Year')}: ${currYear} · ${_('stdInternalOne_3', 'Summary:')}`}>
        <Table
          rows={rows}
          columns={[
            [_('stdInternalOne_4', 'Category'), row => row.subjectCategory],
            [_('stdInternalOne_5', 'Descriptive Indicators'), row => row.subject],
            [
              <TwoLines of={[_('stdInternalOne_6', 'Sum of'), _('stdInternalOne_7', 'Ratings')]} />,
              row => row.ratingTotal,
            ],
            [<TwoLines of={[_('stdInternalOne_8', 'No of '), _('stdInternalOne_9', 'Ratings')]} />, row => row.nos],
            [<TwoLines of={[_('stdInternalOne_10', 'Average'), _('stdInternalOne_11', 'Rating')]} />, row => row.avg],
          ]}
        />
      </Card>
      {reviews.map(review => (
        <Review key={review._id} of={review} />
      ))}
    </>
  )
}

/**
 * The name joins subject, teacher and day with commas. Deleting goes to StudentAppr by the entry's
 * id, while the page reads its entries from the year's record in StudentOther: the card goes once
 * that record no longer holds the entry. The badge line hangs on the picture's address, so a badge
 * description without a picture is not shown.
 */
const Review = ({ of }: { of: ReviewEntry }) => (
  <Named
    name={[of.subject, of.teacherName, formatDay(of.observationDate)].join(', ')}
    class="card-box grid grid-cols-1 gap-3 text-sm"
  >
    <div class="flex items-start justify-between gap-2">
      <Details
        of={[
          [_('stdInternalOne_13', 'Observed Date'), formatDay(of.observationDate)],
          [_('stdInternalOne_14', 'Created By'), withId(of.teacherName, of.teacherId)],
          [_('stdInternalOne_15', 'Descriptive Indicators'), of.subject],
          [_('stdInternalOne_16', 'Category'), of.subjectCategory],
        ]}
      />
      {allowed(['admin']) && (
        <DeleteButton bare label={_('stdInternalOne_12', 'Delete')} run={() => StudentAppr.remove(of._id)} />
      )}
    </div>
    <Html of={of.description} />
    <AttachedFiles of={of.attachFiles} />
    {of.badgeUrl && (
      <p class="flex items-center gap-1">
        <BadgePicture of={of.badgeUrl} class="size-6" /> - {of.badgeDesc}
      </p>
    )}
    <Verdict of={of} />
  </Named>
)
