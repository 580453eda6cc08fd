/*
 * Builds the detail page of one piece of class work. The component subscribes to the record in
 * context and to its posts, reads the work from the cache and works out whether the reader is
 * teaching and for which child he acts. These two values then steer the parts below: staff
 * actions, the material, the final summary, comments and responses. The status decides which of
 * those parts appear.
 */
import { Presentation } from 'lucide-preact'
import {
  active,
  closed,
  type Classwork as Work,
  wantsResponses,
  workTypes,
} from '../../../contract/homework/classwork.ts'
import { wholeAddress } from '../../core/navigation/links.ts'
import { mayRunClass } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { Classwork } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Details } from '../../kit/Details.tsx'
import { StoredFiles } from '../../kit/files/StoredFiles.tsx'
import { Card } from '../../kit/Page.tsx'
import { ownStudent } from '../content/classes.ts'
import { Written } from '../content/Facts.tsx'
import { ItemPage } from '../content/ItemPage.tsx'
import { Comments, Responses } from './Posts.tsx'
import { WorkActions } from './WorkActions.tsx'
import { Status } from './WorkList.tsx'

/** The screen of one piece of class work with its comments, its responses and its summary: as students see it, or for the staff. */
export const workPage = (title: string, { forStaff }: { forStaff: boolean }) =>
  function WorkPage() {
    // Both hooks run on each render, whether or not the work has arrived, as hooks must keep their
    // order. The second one brings the comments and responses that Posts reads from the cache.
    const asked = [useSubscription('classworkone', state.record), useSubscription('classworkchild', state.record)]
    // Undefined until the record is in the cache, hence the optional access in the lines that
    // follow; inside ItemPage the work is handed over as present.
    const work = Classwork.findOne(state.record)
    // A staff page alone isn't enough: the person must also be allowed to run the class of this
    // very work. Otherwise the page behaves as it does for a family.
    const teaching = forStaff && mayRunClass(work?.classID)
    // The own student belongs to the class in context. If the work is of another class, naming
    // that child would file a response under the wrong one, so it is left undefined and Responses
    // handles that case.
    const student = teaching || work?.classID !== state.class ? undefined : ownStudent()?.id
    // Comments appear only while the work is active and the summary only once it is closed, so the
    // two never stand together. Responses follow wantsResponses instead and can outlast the active
    // time.
    return (
      <ItemPage title={title} icon={Presentation} of={work} classId={work?.classID} asked={asked}>
        {work => (
          <>
            {teaching && <WorkActions of={work} />}
            <Material of={work} teaching={teaching} />
            {work.status === closed && (
              <Card title="Final Summary">
                {work.workSummDesc ? <Written of={work.workSummDesc} /> : 'No Summary yet'}
              </Card>
            )}
            {work.status === active && <Comments to={work} student={student} teaching={teaching} />}
            {wantsResponses(work) && <Responses to={work} student={student} teaching={teaching} />}
          </>
        )}
      </ItemPage>
    )
  }

/**
 * The work itself, without its posts. Subtopic and keywords are for staff only; for others those
 * rows become false. An unknown work type leaves its row without a label. The double negation
 * before the file hint matters: an empty list has length 0, which would otherwise be printed as a
 * 0 on the page.
 */
const Material = ({ of, teaching }: { of: Work; teaching: boolean }) => (
  <div class="card-box grid grid-cols-1 gap-3">
    <header class="flex flex-wrap items-start justify-between gap-2">
      <h2 class="wrap-anywhere font-semibold text-lg">{of.workTitle}</h2>
      <Status of={of} />
    </header>
    <Details
      sparse
      of={[
        ['Subject', of.subject],
        ['Lesson', of.lesson],
        teaching && ['Sub Topic', of.subtopic],
        teaching && ['Keywords', of.keywords],
        ['Added by', `${of.creationBy} on ${ldatet(of.creationDate)}`],
        ['Do by', ldatet(of.submissionDate)],
        ['Type', workTypes.find(type => type.value === of.workType)?.label],
      ]}
    />
    <hr class="border-base-300" />
    {of.imageLink && <img src={wholeAddress(of.imageLink)} alt="" class="mx-auto max-h-96 max-w-full rounded-field" />}
    <Written of={of.workDesc} />
    {!!of.fileURL?.length && <p class="-mb-2 text-base-content/70 text-sm italic">Additional Info click to open</p>}
    <StoredFiles files={of.fileURL} />
  </div>
)
