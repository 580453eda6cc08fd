/*
 * Pieces shared by the pages that show a homework: its task, the model answer, a student's answer
 * and the line about marks. They are plain functions of the record handed in, without state or
 * subscriptions, and leave text and files to Written and Attachments.
 */
import type { HomeWork, HomeWorkAnswer, Solution } from '../../contract/homework/homework.ts'
import { _ } from '../core/texts/index.ts'
import { ScrollBox } from '../kit/ScrollBox.tsx'
import { Attachments, Written } from './content/Facts.tsx'

/**
 * With evaluated set and maxCredits 20 this reads "Yes Marks: 20" in the default texts; otherwise
 * it is "No" and maxCredits is ignored.
 */
export const marksOf = ({ evaluated, maxCredits }: HomeWork) =>
  evaluated
    ? `${_('clsHomeWorkStdDisp_7', 'Yes')} ${_('clsHomeWorkStdDisp_8', 'Marks')}: ${maxCredits}`
    : _('clsHomeWorkStdDisp_9', 'No')

/**
 * Picks just three fields, so whatever carries a description and two files can be shown as a task,
 * not only a whole HomeWork.
 */
interface TaskProps {
  of: Pick<HomeWork, 'longDesc' | 'attachURL1' | 'attachURL2'>
  /** Stands over its files. */
  note?: string
}

/** What there is to do. A phone scrolls it with the page: a box within would catch the thumb. */
export const Task = ({ of, note = _('clsHomeWorkDisp_22', 'Supporting Attachments/Documents') }: TaskProps) => (
  <div class="grid grid-cols-1 gap-3 border-base-300 border-t pt-3">
    <ScrollBox label={_('clsHomeWorkCreate_9', 'Content')} class="md:max-h-[400px]">
      <Written of={of.longDesc} />
    </ScrollBox>
    <Attachments note={note} of={[of.attachURL1, of.attachURL2]} />
  </div>
)

/**
 * The closing sentence appears only when the text and both files are absent; a single file is
 * enough to suppress it.
 */
export const ModelAnswer = ({ of }: { of: Solution }) => (
  <div class="grid grid-cols-1 gap-3">
    <Written of={of.ansDesc} />
    <Attachments
      note={_('clsHomeWorkDispAns_2', 'Attachment of Answers and Solutions')}
      of={[of.attachURL3, of.attachURL4]}
    />
    {!of.ansDesc && !of.attachURL3 && !of.attachURL4 && <p class="text-base-content/70 text-sm">None was given.</p>}
  </div>
)

export const GivenAnswer = ({ of, note }: { of: HomeWorkAnswer; note: string }) => (
  <section class="grid grid-cols-1 gap-2">
    <h2 class="font-semibold">{_('clsHomeWorkStdDispTeach_14', 'Answer given')}</h2>
    <Written of={of.ansDesc} />
    <Attachments note={note} of={[of.attachURL1, of.attachURL2]} more={of.attachURLMulti} />
  </section>
)
