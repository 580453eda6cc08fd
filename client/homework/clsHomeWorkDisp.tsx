/*
 * Shows one piece of homework to its teacher in two tabs. The main tab holds the actions, the task
 * and the model answer; the other sets the students of the class against the answers they gave.
 * The page subscribes once for the record in context, and both tabs read from the caches. Changes
 * run through service methods named in the buttons, not through writes to the collection, and
 * evaluating an answer opens in a slide panel.
 */
import { Archive, NotebookPen, Pencil } from 'lucide-preact'
import { presentOr } from '../../contract/classes/stays.ts'
import { isPastDue } from '../../contract/homework/content.ts'
import { type HomeWork, isAfterSolution, isRewritten, isSolved } from '../../contract/homework/homework.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { backToList } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { ClassHomeWork, ClassHomeWorkAns, Classyear } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { ActionButton, DeleteButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { Details } from '../kit/Details.tsx'
import { Card } from '../kit/Page.tsx'
import { Table } from '../kit/Table.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import {
  askToKeep,
  CopyButton,
  DatesButton,
  deleteWarning,
  ItemActions,
  kept,
  NotifyButton,
  ShowButton,
} from './content/Buttons.tsx'
import { dateLines, shownLine, topicLines } from './content/Facts.tsx'
import { ItemPage } from './content/ItemPage.tsx'
import { ModelAnswer, marksOf, Task } from './HomeWorkParts.tsx'

/** One piece of homework for its teacher: what it is, what to do with it, and who has answered. */
export default function ClsHomeWorkDisp() {
  // One subscription for the whole page: the answers that the second tab reads have no
  // subscription of their own here.
  const asked = useSubscription('classHomeWorkOne', state.school, state.record)
  // Undefined until the record arrives; the title then falls back to a general word, and ItemPage
  // hands the item to the tabs once it is there.
  const item = ClassHomeWork.findOne(state.record)
  // The tabs are given as functions, so that the content of a tab can be built when it is needed
  // and always from the current item.
  return (
    <ItemPage title={item?.shortDesc ?? _('clsGroup_2', 'Homework')} icon={NotebookPen} of={item} asked={asked}>
      {item => (
        <Tabs
          tabs={[
            [_('clsHomeWorkDisp_1', 'Main'), () => <Main of={item} />],
            [_('clsHomeWorkDisp_2', 'Analyse'), () => <Responses to={item} />],
          ]}
        />
      )}
    </ItemPage>
  )
}

/**
 * Shown as a warning when dates are changed on homework that already has its solution out, if the
 * new dates are not past due.
 */
const aboutSolution =
  'Students can then answer again, and may have read the solution already. Under “Analyse” you see whose answer came after it.'

/**
 * The warning on the dates weighs the present record against the dates just chosen: a solved item
 * moved to a day still to come gets the text, while one that stays past due, or was never solved,
 * gets an empty string. Editing is a plain link to another page. Deleting goes back to the list,
 * as there is nothing left to show here.
 */
const Main = ({ of }: { of: HomeWork }) => (
  <>
    <ItemActions>
      <a class="btn btn-soft" href={linkTo('/clsHomeWorkEdit', { record: of._id })}>
        <Pencil size={18} /> {_('clsHomeWorkDisp_3', 'Edit')}
      </a>
      <DatesButton
        label={_('clsHomeWorkDisp_4', 'Change Dates')}
        of={of}
        method="chgdtclshomeworkid"
        warning={dates => (isSolved(of) && !isPastDue(dates) ? aboutSolution : '')}
      />
      <ShowButton label={_('clsHomeWorkDisp_5', 'Show/Hide')} of={of} method="showclshomeworkid" />
      <NotifyButton label={_('clsHomeWorkDisp_6', 'Notify')} of={of} method="notifyclshomeworkid" />
      <ActionButton
        label={_('clsHomeWorkDisp_8', 'Move to Central Repo')}
        icon={Archive}
        look="soft"
        sends={[of._id]}
        ask={askToKeep()}
        run={() => call('moveclshomeworkid', of._id)}
        done={kept}
      />
      <CopyButton label="Copy to Class" of={of} method="moveclshwcls" />
      <DeleteButton
        label={_('clsHomeWorkDisp_7', 'Delete')}
        warning={deleteWarning}
        run={() => call('delclshomeworkid', of._id)}
        after={backToList}
      />
    </ItemActions>
    <div class="card-box grid grid-cols-1 gap-3">
      <Details
        of={[...topicLines(of), [_('clsHomeWorkDisp_14', 'Evaluated'), marksOf(of)], shownLine(of), ...dateLines(of)]}
      />
      <Task of={of} />
    </div>
    <Card title={_('clsHomeWorkDisp_23', 'Answer & Solution')}>
      <ModelAnswer of={of} />
    </Card>
  </>
)

/**
 * Joins two sources into one table: the students from the class record and the answers from their
 * own cache. The rows follow the students, so those without an answer appear too, with the cells
 * about it left blank.
 */
function Responses({ to }: { to: HomeWork }) {
  // Keyed by student, so that each row finds its answer directly. Should a student have two
  // answers, the later one in the list replaces the earlier.
  const answers = new Map(ClassHomeWorkAns.find({ parentId: to._id }).map(answer => [answer.studentId, answer]))
  // The test tells presentOr which students have answered. Answers are matched by the student's
  // _id, not by studentID, which is merely the number shown in the first column; mixing them up
  // would leave every row without an answer.
  const students = presentOr(Classyear.findOne(to.classId), each => answers.has(each._id!))
  const yes = _('clsHomeWorkDisp_15', 'Yes')
  const evaluate = _('clsHomeWorkDisp_33', 'Evaluate')
  // An answer given after the solution says so in place of a plain yes, and a comment on an answer
  // that was rewritten since is marked as such. No comment leaves that cell empty, even for a
  // rewritten answer. The button passes the _id of the answer, not of the student, and is missing
  // where there is nothing to evaluate.
  return (
    <Card title={_('clsHomeWorkDisp_25', 'Analysis')}>
      <Table
        rows={students.map(student => ({ ...student, answer: answers.get(student._id!) }))}
        empty="The class has no students."
        named={1}
        columns={[
          [`${_('clsHomeWorkDisp_26', 'Student')} ${_('clsHomeWorkDisp_27', 'Id')}`, row => row.studentID],
          [`${_('clsHomeWorkDisp_26', 'Student')} ${_('clsHomeWorkDisp_28', 'Name')}`, row => row.studentName],
          [
            _('clsHomeWorkDisp_29', 'Response'),
            ({ answer }) => answer && (isAfterSolution(to, answer) ? 'After the solution' : yes),
          ],
          [
            _('clsHomeWorkDisp_30', 'Commented'),
            ({ answer }) => answer?.tcomment && (isRewritten(answer) ? 'Answered anew since' : yes),
          ],
          [_('clsHomeWorkDisp_31', 'Evaluation'), ({ answer }) => answer?.tmark],
          [
            _('clsHomeWorkDisp_32', 'Action'),
            ({ answer }) =>
              answer && (
                <Button look="soft" onClick={() => slidePanel.showPanel('clsHomeWorkStdDispTeach', { id: answer._id })}>
                  {evaluate}
                </Button>
              ),
          ],
        ]}
      />
    </Card>
  )
}
