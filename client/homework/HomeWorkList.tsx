/*
 * Lists the homework of the class in context as cards, with an analysis report beside them. The
 * teaching flag decides nearly everything: which subscription is opened, which records are kept,
 * which page a record opens on and whether a student is passed along. Records come out of the
 * local ClassHomeWork cache, which the subscription fills, while the report is fetched by a call
 * of its own when it is run. Cards, the content list and report rows share one open function, so
 * they lead to the same page.
 */
import { NotebookPen } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { HomeWorkLine } from '../../contract/homework/calls.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { go } from '../core/navigation/router.ts'
import { state } from '../core/person/state.ts'
import { ClassHomeWork } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Cards, RecordCard } from '../kit/Cards.tsx'
import { Details } from '../kit/Details.tsx'
import type { Column } from '../kit/report/report.ts'
import { Analysis, ContentList, Goto } from './content/ContentList.tsx'
import { isForOwn, ownStudent } from './content/classes.ts'
import { DueDot, dateLines, shownLine } from './content/Facts.tsx'
import { marksOf } from './HomeWorkParts.tsx'

/**
 * Each entry is heading, field of HomeWorkLine, then optional display settings. The field names
 * are checked against that type, so a renamed field fails to compile here.
 */
const columns: Column<HomeWorkLine>[] = [
  ['HW Description', 'shortDesc', { pinned: true, width: 150, wrap: true }],
  ['Subject', 'subject'],
  ['Given Dt', 'sdt'],
  ['Submit Dt', 'edt'],
  ['Evaluated', 'eval'],
  ['Credits', 'credits'],
  ['Std Id', 'studentId'],
  ['Std Name', 'studentName'],
  ['Answered', 'stdAns'],
  ['Ans Dt', 'stdAnsDt'],
  ['Remark', 'stdTeachComment', { as: 'markup', width: 220 }],
  ['Score', 'stdScore'],
]

/** The homework of the class in context: all of it for who is `teaching`, else what the students see. */
export function HomeWorkList({ teaching, actions }: { teaching?: boolean; actions?: ComponentChildren }) {
  // Subscription and query below must agree on teaching: the cache is read without regard to which
  // subscription filled it.
  const asked = useSubscription(teaching ? 'classHomeWork' : 'classHomeWorkStd', state.class)
  // Spreading false adds nothing, so a teacher's query has no condition on show, while the others
  // get show: true. The filter afterwards narrows the list further for those who don't teach,
  // judged by the submit date.
  const items = ClassHomeWork.find(
    { classId: state.class, ...(!teaching && { show: true }) },
    { sort: { createdDt: -1 } },
  ).filter(item => teaching || isForOwn(item, item.submitDt))
  // Stays undefined for a teacher. The report call below turns that into true and an empty id;
  // with a student it sends false and that student's id.
  const student = teaching ? undefined : ownStudent()?.id
  const open = (id: string) => go(linkTo(teaching ? '/clsHomeWorkDisp' : '/clsHomeWorkStdDisp', { record: id }))
  return (
    <ContentList
      title={_('clsHomeWorkList_1', 'Homework, Assignments')}
      icon={NotebookPen}
      actions={actions}
      student={student}
      views="getClslRepo"
      onOpen={open}
      analysis={
        <Analysis
          run={from => call('reportstdansclshomework', !student, state.class!, student ?? '', from)}
          columns={columns}
          onRow={line => open(line._id)}
          download={_('clsHomeWorkList_23', 'Download')}
        />
      }
    >
      <Cards of={items} asked={asked}>
        {item => (
          <RecordCard
            title={item.shortDesc}
            status={<DueDot of={item} />}
            actions={<Goto to={item.shortDesc} onClick={() => open(item._id)} />}
          >
            {teaching && item.lesson && <p class="text-base-content/70">{item.lesson}</p>}
            <Details
              of={[
                [_('clsHomeWorkList_6', 'Subject'), item.subject],
                [_('clsHomeWorkList_7', 'Type'), item.docType],
                [_('clsHomeWorkList_8', 'Evaluated'), marksOf(item)],
                teaching && shownLine(item),
                ...dateLines(item),
              ]}
            />
          </RecordCard>
        )}
      </Cards>
    </ContentList>
  )
}
