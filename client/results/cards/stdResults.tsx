/*
 * Lists the result sheets of one student as cards, each with links to open it or to print it in
 * one of two layouts. The page subscribes for the student in context, and the cards are then read
 * from the shared cache by the id that StudentPage hands to its child function. Cards also
 * receives the subscription itself, next to the list that was found.
 */
import { ChevronRight, GraduationCap, Printer } from 'lucide-preact'
import type { StudentResultSheet } from '../../../contract/results/resultSheets.ts'
import { inPhone } from '../../core/device/index.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { acting } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Badge } from '../../kit/Badge.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'

/** The report cards of the student in context, newest first. */
export default function StdResults() {
  // The acting person is part of what is asked for, with an empty string standing in when nobody
  // is acting.
  const asked = useSubscription('studentother', state.student, 'Results', acting.value ?? '')
  return (
    <StudentPage title={_('stdResults_0', 'Scores, Results')} icon={GraduationCap}>
      {({ _id }) => (
        <Cards
          of={StudentOther.find({ studentID: _id, msgType: 'Results' }, { sort: { creationDate: -1 } })}
          asked={asked}
        >
          {sheet => <ResultCard of={sheet} />}
        </Cards>
      )}
    </StudentPage>
  )
}

/**
 * The keys are the page names and become the path of the print link, so they must match the
 * routes; the values are the small print under the button. A further entry here adds a further
 * button to each card.
 */
const layouts = { stdShowresultsprint1: 'with standing', stdShowresultsprint: 'large type' }

/**
 * A sheet whose status is false or absent carries the Hidden badge. Print links are left out in
 * the phone app and otherwise open in a new tab, so the list stays where it was.
 */
const ResultCard = ({ of }: { of: StudentResultSheet }) => (
  <RecordCard
    title={`${of.resCls} - ${of.resType ?? ''}`}
    status={!of.status && <Badge tone="waiting">Hidden</Badge>}
    actions={
      <>
        <a class="btn btn-ghost px-2.5" href={linkTo('/stdShowresults/:id', of._id)}>
          {_('stdResults_1', 'Select')} <ChevronRight size={18} />
        </a>
        {!inPhone &&
          Object.entries(layouts).map(([page, difference]) => (
            <a
              key={page}
              class="btn btn-ghost px-2.5"
              href={linkTo(`/${page}/:id`, of._id)}
              target="_blank"
              rel="noopener"
            >
              <Printer size={18} />
              <span class="text-left leading-none">
                {_('stdResults_2', 'Print')} <small class="block font-normal">{difference}</small>
              </span>
            </a>
          ))}
      </>
    }
  >
    <p class="text-base-content/70">
      {_('stdResults_3', 'Year')}: {of.currYear} {_('stdResults_4', 'Type')}: {of.resType}
      <br />
      {_('stdResults_5', 'Created on')} {ldate(of.creationDate)}
    </p>
  </RecordCard>
)
