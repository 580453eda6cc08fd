/*
 * Shows a class as one section per student, each with cards for what that student was given. The
 * page component hands in its subscription as `asked`, and Roster reads the matching records from
 * the StudentAppr cache and groups them by student. Each GivenCard offers viewing, editing,
 * deleting and releasing, and the header of a section opens the summaries. Adding, editing and
 * summaries happen in slide panels, whose names come from the `panels` table.
 */
import { Eye, EyeOff, FileText, type LucideIcon, Pencil, Plus } from 'lucide-preact'
import { presentOr } from '../../../contract/classes/classyear.ts'
import { dayAt } from '../../../contract/days.ts'
import { type Appraisal, internalOnly, isInternal } from '../../../contract/diary/appraisals.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { groupBy } from '../../../contract/sums.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { signing } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { leads } from '../../core/school/leads.ts'
import type { Asked } from '../../core/service/answers.ts'
import { Classyear, StudentAppr } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Button, IconButton } from '../../kit/Button.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { HiddenNote } from '../../kit/HiddenNote.tsx'
import { Page } from '../../kit/Page.tsx'
import { Arrived, NoData } from '../../kit/states.tsx'
import { Named } from '../../kit/whose.tsx'
import { About, Content, Sharing, Thumb, titleOf } from './GivenParts.tsx'
import { openSummary } from './Summary.tsx'

/**
 * Holds all that differs between the two lists apart from their texts: the feature HiddenNote is
 * about and the panels to open. The `as const` keeps the names as literal types, which
 * `openSummary` and GivenCard's `editor` rely on.
 */
const panels = {
  reviews: { feature: 'reviews', add: 'clsInternalreview', edit: 'clsInternalreviewUpd', summary: 'stdApprSummRev' },
  awards: { feature: 'achievements', add: 'clsInternalAppr', edit: 'clsInternalApprUpd', summary: 'stdApprSumm' },
} as const

/**
 * The wording comes from the page component, while `of` selects both the filter and the panels.
 */
interface Props {
  /**
   * 'reviews' or 'awards', taken from the table's keys, so a new entry there widens this type by
   * itself.
   */
  of: keyof typeof panels
  /**
   * The page's own subscription to the records. The students wait for this one and for the class.
   */
  asked: Asked
  title: string
  icon: LucideIcon
  lead: string
  /** Said of a student who has none. */
  none: string
}

/** Every student of the class in context with what was given in it, and the ways to add, change and release. */
export function Roster({ of, asked, title, icon, lead, none }: Props) {
  // The students come from the class record, so it is needed as well as the appraisals.
  const theClass = useSubscription('classesone', state.class)
  // Awards are whatever is not a review, so appreciations and awards appear together in that list.
  // The inner `as const` keeps the literal from widening to a plain string in the query.
  const msgType = of === 'reviews' ? 'InternalDiary' : { $ne: 'InternalDiary' as const }
  // Sorted before grouping, so the newest record is met first. A student without records has no
  // entry in the map, and the lookup further down then falls back to the text in `none`.
  const given = groupBy(
    StudentAppr.find({ classId: state.class, msgType }, { sort: { creationDate: -1 } }),
    each => each.studentID,
  )
  // The test passed along is true for a student who has at least one record here. It uses the
  // class entry's `_id`, the same key the cards are looked up by, and not `studentID`, which is
  // only displayed.
  const students = presentOr(Classyear.findOne(state.class), each => given.has(each._id!))
  const { feature, add, edit, summary } = panels[of]
  return (
    <Page
      title={title}
      icon={icon}
      actions={<FaceButton label={_('clsReviewList_3', 'Add')} icon={Plus} onClick={() => slidePanel.showPanel(add)} />}
      wide
    >
      <p class="text-base-content/70 text-sm italic">{lead}</p>
      <HiddenNote of={feature} />
      <Arrived of={[asked, theClass]} rows={6}>
        {!students.length && <NoData>This class has no students.</NoData>}
        {students.map(({ _id: std = '', studentID, studentName }) => (
          <Named as="section" key={std} name={studentName} class="card-box grid grid-cols-1 gap-2 py-2">
            <header class="flex flex-wrap items-center justify-between gap-x-2">
              <h2 class="font-semibold">{`${studentCalled({ studentName, studentID })} - ${studentID}`}</h2>
              <div class="-mx-2 flex">
                <Button
                  look="ghost"
                  class="px-2 text-primary"
                  onClick={() => openSummary(summary, { rtype: '2', std, cls: state.class!, role: '' })}
                >
                  {_('clsReviewList_5', 'Summary(Class)')}
                </Button>
                <Button
                  look="ghost"
                  class="px-2 text-primary"
                  onClick={() => openSummary(summary, { rtype: '1', std, cls: '', role: '' })}
                >
                  {_('clsReviewList_6', 'Summary(All)')}
                </Button>
              </div>
            </header>
            <div class="grid grid-cols-[repeat(auto-fill,minmax(14rem,1fr))] gap-2 pb-2">
              {given.get(std)?.map(each => <GivenCard key={each._id} of={each} editor={edit} />) ?? (
                <i class="text-base-content/70 text-sm">{none}</i>
              )}
            </div>
          </Named>
        ))}
      </Arrived>
    </Page>
  )
}

/**
 * One record in short form; the full text waits in the dialog. The content of that dialog is a
 * function, so it is built when called for and not with every card. Appreciations get a tinted
 * background to set them apart from awards in the same list.
 */
function GivenCard({ of, editor }: { of: Appraisal; editor: (typeof panels)[keyof typeof panels]['edit'] }) {
  // Decides, together with leading the class, whether the delete button is offered. A record
  // without a `creationUId` counts as one's own. The class is looked up by the record's `classId`,
  // not by the class in context.
  const isOwn = !of.creationUId || of.creationUId === account.value
  // Declared once per card, so the button stays bound to this record.
  function edit() {
    // Passes the id and not the record; the edit panels take it as their `record` prop.
    slidePanel.showPanel(editor, { record: of._id })
  }
  // The name joins title, student and creation day, which tells apart two records that share a
  // title.
  return (
    <Named
      name={[titleOf(of), of.studentName, of.creationDate && dayAt(of.creationDate)].join(', ')}
      class={`flex flex-col gap-1 rounded-field border border-base-300 px-3 pt-2 text-sm ${of.msgType === 'Appreciation' ? 'bg-base-200' : ''}`}
    >
      <div class="flex items-center justify-between gap-2">
        <span class="text-base-content/70">{of.creationDate && dayAt(of.creationDate)}</span>
        <Sharing of={of} />
      </div>
      <div class="flex items-center gap-2">
        {of.msgType === 'InternalDiary' && <Thumb of={of} />}
        <b class="wrap-anywhere line-clamp-3 font-medium">{titleOf(of)}</b>
      </div>
      <div class="-mx-2 mt-auto flex justify-end">
        <DialogButton
          label={_('clsReviewList_4', 'View')}
          icon={FileText}
          title={_('clsReviewList_4', 'View')}
          bare
          wide
          light
        >
          {() => (
            <div class="grid grid-cols-1 gap-3">
              <About of={of} />
              <Content of={of} />
            </div>
          )}
        </DialogButton>
        <IconButton icon={Pencil} label="Edit" onClick={edit} />
        {(isOwn || leads(Classyear.findOne(of.classId))) && (
          <DeleteButton bare run={() => StudentAppr.remove(of._id)} />
        )}
        <Release of={of} />
      </div>
    </Named>
  )
}

/**
 * One button that switches between releasing and withdrawing a record. Label, icon, question and
 * closing message all derive from `shows`, so they can't disagree with what is sent.
 */
function Release({ of }: { of: Appraisal }) {
  // The state to change to, not the present one. With `showHide` unset this is true: the button
  // reads 'Show' and the call sends true. Once shown it is false and the button reads 'Hide'.
  const shows = !of.showHide
  // Only showing an internal record is refused; hiding is not. Otherwise this is false, which also
  // turns `toast` off. In the call below, the values of `signing()` are spread between the id and
  // the flag, so the flag has to stay last.
  const refused = shows && isInternal(of) && (['Error', internalOnly] as const)
  return (
    <ActionButton
      bare
      label={shows ? 'Show' : 'Hide'}
      icon={shows ? Eye : EyeOff}
      refused={refused}
      toast={!!refused}
      sends={shows ? [of._id] : []}
      ask={asking.sure(`This will ${shows ? 'show' : 'hide'} this record to Student/Parent`)}
      run={() => call('showApprRec', of._id, ...signing(), shows)}
      done={told => (shows ? `Record has been sent. ${told}` : 'Record has been updated.')}
    />
  )
}
