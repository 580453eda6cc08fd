/*
 * Shows four cards about the class in context, fed by two answers: getGenderRatio for the student
 * count, and clsDash1, whose lv, msg and att parts fill the other three. failingAs() rewords a
 * failure before Shown gets the answer. Each card has a Shown of its own, so a failure of one
 * answer leaves the cards of the other in place.
 */
import { LayoutDashboard } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { studentCalled } from '../../contract/people/names.ts'
import { state } from '../core/person/state.ts'
import { useClass } from '../core/school/classInContext.ts'
import { type Answered, useAnswer } from '../core/service/answers.ts'
import { _ } from '../core/texts/index.ts'
import { Details } from '../kit/Details.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Shown } from '../kit/states.tsx'

/**
 * Copies the answer and puts the given words in place of an error. Without one, the falsy value
 * stays as it is, so no failure is made up. The comma in <T,> keeps TSX from reading the type
 * parameter as a tag.
 */
const failingAs = <T,>(problem: string, asked: Answered<T>) => ({ ...asked, error: asked.error && problem })

/** How the class in context stands today. */
export default function ClsDash() {
  const { heading } = useClass()
  // A row for 'Other' is given only above zero; at 0 the comparison leaves false in the list in
  // its place.
  const ratio = failingAs('Problem getting gender ratio', useAnswer('getGenderRatio', state.class))
  // Asked once and shared by three cards, so they wait and fail together. In the leave card a
  // missing date drops out before joining: a start and an end give "start to end", a start alone
  // gives just the start without a dangling "to".
  const day = failingAs('Problem getting leave data', useAnswer('clsDash1', state.class))
  const title = `${_('clsDash_1', 'Dashboard for')} ${heading} ${_('clsDash_2', 'for Today')}`
  return (
    <Page title={title} icon={LayoutDashboard} classMenu>
      <div class="grid grid-cols-[repeat(auto-fill,minmax(min(18rem,100%),1fr))] gap-3">
        <Card title={_('clsDash_3', 'Student/s applied for Leave Today')}>
          <Shown of={day}>
            {({ lv }) => (
              <Lines
                none={_('clsDash_4', 'Nobody on leave')}
                of={lv.map(each => [
                  `${each.studentId} - ${studentCalled(each)}`,
                  each.leaveNote,
                  [each.leaveStartDate, each.leaveEndDate].filter(Boolean).join(' to '),
                ])}
              />
            )}
          </Shown>
        </Card>
        <Card title={_('clsDash_5', 'Student Count')}>
          <Shown of={ratio}>
            {({ gender }) => (
              <Details
                of={[
                  [_('clsDash_6', 'Total'), gender.total],
                  [_('clsInfo_9', 'Male'), gender.male],
                  [_('clsInfo_10', 'Female'), gender.female],
                  gender.other > 0 && ['Other', gender.other],
                ]}
              />
            )}
          </Shown>
        </Card>
        <Card title={_('clsDash_8', "HW/Today's Update Status")}>
          <Shown of={day}>
            {({ msg }) => (
              <Lines
                none={_('clsDash_10', 'None so far')}
                of={msg.map(each => [each.subject, `${_('clsDash_9', 'by')} ${each.creationBy}`])}
              />
            )}
          </Shown>
        </Card>
        <Card title={_('clsDash_11', 'Attendance Status ')}>
          <Shown of={day}>
            {({ att }) => (
              <Lines
                none={_('clsDash_14', 'None Taken today')}
                of={att.map(each => [
                  each.subject,
                  `${_('clsDash_12', 'Total')}: ${each.total} · ${_('clsDash_13', 'Absent')}: ${each.absence}`,
                ])}
              />
            )}
          </Shown>
        </Card>
      </div>
    </Page>
  )
}

/** Entries of a few lines each; the first says what it is about. */
function Lines({ of, none }: { of: string[][]; none: ComponentChildren }) {
  // An empty list is a normal answer, such as a day without leave, and gets the caller's words
  // instead of an empty list element.
  if (!of.length) return <p class="text-base-content/70 text-sm">{none}</p>
  // The first string of an entry becomes its bold line and the rest go below, without the empty
  // ones: ['Maths', '', 'by Ann'] gives Maths and then "by Ann", with no gap for a missing note.
  // The index will do as key because the items hold no state.
  return (
    <ul class="wrap-anywhere grid gap-3 text-sm">
      {of.map(([first, ...more], index) => (
        <li key={index}>
          <b class="font-medium">{first}</b>
          <p class="text-base-content/70">{more.filter(Boolean).join('\n')}</p>
        </li>
      ))}
    </ul>
  )
}
