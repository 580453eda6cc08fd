/*
 * Lists the marks sheets of the class in context as cards, the last updated first, each with a
 * link to its own page. The page reads the class and its sheets from the client caches that two
 * subscriptions serve, and passes narrows them by the filter. That filter is a module-level value
 * which the dialog replaces on saving and the page reads while rendering. Without a class record
 * there is no list, no filter and no link to a new test.
 */
import { ChevronRight, ListFilter, Plus } from 'lucide-preact'
import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { formatDay } from '../../../contract/days.ts'
import { subjectChoice } from '../../../contract/people/names.ts'
import type { ClassResults as MarkSheet } from '../../../contract/results/records.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { perVisit } from '../../core/navigation/perVisit.ts'
import { state } from '../../core/person/state.ts'
import { headingOf } from '../../core/school/classInContext.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { pickList } from '../../core/school/pickLists.ts'
import { ClassResults, Classyear } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { testCalled } from './Drafts.tsx'
import { all, passes, SheetFilter } from './filter.ts'
import { ResultJob } from './ResultJob.tsx'

/**
 * All four fields begin at 'ALL', for which passes skips its test, so a first look shows every
 * sheet of the class.
 */
const chosen = perVisit<SheetFilter>({ ctype: all, cterm: all, csubject: all, cid: all })

/** The marks sheets of the class in context, and what is made of them. */
export default function ClsResults() {
  // Both subscriptions go on to Cards and Missing, because the list rests on the class record as
  // much as on the sheets themselves.
  const asked = [useSubscription('classesone', state.class), useSubscription('intResList', state.school, state.class)]
  const aClass = Classyear.findOne(state.class)
  const filter = chosen.value
  // Sorted here by last update, descending; the filter below keeps that order. Without a class
  // there is no id to search by, hence the empty list.
  const sheets = aClass ? ClassResults.find({ classId: aClass._id }, { sort: { lastUpdateDt: -1 } }) : []
  return (
    <Page
      title={`${_('clsResults_1', 'Results Management')} ${headingOf(aClass)}`}
      about={formatcls(state.class)}
      classMenu
      wide
      actions={
        aClass && (
          <a class="btn btn-primary" href="/intResultsAdd">
            <Plus size={18} /> New
          </a>
        )
      }
    >
      {aClass ? (
        <>
          <div class="flex flex-wrap gap-2">
            <ResultJob of={aClass} />
            <ResultFilter of={aClass} filter={filter} />
          </div>
          <Cards of={sheets.filter(sheet => passes(sheet, filter, account.value))} asked={asked}>
            {sheet => <SheetCard of={sheet} />}
          </Cards>
        </>
      ) : (
        <Missing of={asked}>No class is chosen.</Missing>
      )}
    </Page>
  )
}

/**
 * Partial on purpose: a status with no entry, such as 'Summary', simply gets no coloured line on
 * its card.
 */
const statuses: Partial<Record<MarkSheet['status'], [label: string, colour: string]>> = {
  Draft: ['Draft', '#f78ea0'],
  Final: ['Final', '#e6e669'],
  PrepLoad: ['Prepare to Load', 'orange'],
  FinalSummary: ['Consolidated Summary', '#93ea93'],
}

/**
 * A sheet that is being prepared to load goes by its own description, any other by what testCalled
 * makes of it. The same title also labels the link for screen readers, where a bare "Open" on
 * every card would say nothing.
 */
function SheetCard({ of }: { of: MarkSheet }) {
  const title = of.status === 'PrepLoad' ? of.description : testCalled(of)
  // The empty array stands in for a status without an entry, as undefined can't be destructured.
  // The label is then undefined and its paragraph is left out.
  const [label, background] = statuses[of.status] ?? []
  return (
    <RecordCard
      title={title}
      actions={
        <a class="btn btn-ghost" href={linkTo('/inputResultsOne/:id', of._id)} aria-label={`Open ${title}`}>
          Open <ChevronRight size={18} />
        </a>
      }
    >
      {label && (
        <p class="flex items-center gap-1.5 font-medium">
          <span class="size-3 rounded-full ring-1 ring-base-content/30" style={{ background }} /> {label}
        </p>
      )}
      <p>Max Marks: {of.maxMarks}</p>
      <p class="text-base-content/70">
        created by: {of.teacherName} on: {formatDay(of.observationDate)}
      </p>
    </RecordCard>
  )
}

/**
 * The button is soft while all four values are 'ALL' and turns primary as soon as one differs, so
 * a narrowed list can be told from a full one. Subjects of assessment type 'sub' are not offered.
 * A class without a subject list still offers "All Subjects".
 */
const ResultFilter = ({ of, filter }: { of: ClassRecord; filter: SheetFilter }) => (
  <FormButton
    label="Filter"
    icon={ListFilter}
    look={Object.values(filter).every(value => value === all) ? 'soft' : 'primary'}
    title="Select Filters"
    wide
    schema={SheetFilter}
    start={filter}
    passing
    looks={{
      cterm: { choices: [{ value: all, label: 'All Terms' }, ...pickList('classTerms')] },
      csubject: {
        choices: [
          { value: all, label: 'All Subjects' },
          ...(of.subList ?? [])
            .filter(each => each.assessmentType !== 'sub')
            .map(each => ({ value: each.subId, label: subjectChoice(each) })),
        ],
      },
    }}
    save={filter => {
      // This parameter hides the outer filter. The whole object is assigned anew, never changed in
      // place, so whoever reads chosen.value gets either the old choice or the new one.
      chosen.value = filter
    }}
    submit="Filter"
    reset=""
    done=""
  />
)
