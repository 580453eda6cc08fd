/*
 * Hands students of one class on to another by promoting, moving or copying, and deletes a class.
 * One button component serves all three ways; a table supplies its words and the server method.
 * Promoting and copying call the server directly. Moving first settles whether it is a change from
 * some day on or the correction of a slip, and sends that answer along.
 */
import { ArrowRightLeft, ArrowUpFromLine } from 'lucide-preact'
import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { type GroupMove, moveProblem, SchemaGroupMove } from '../../../contract/classes/forms.ts'
import { className } from '../../../contract/classes/names.ts'
import { leavesNoTrace, presentIn } from '../../../contract/classes/stays.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { dayOf, formatDay, today } from '../../../contract/days.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { Classyear } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'

/**
 * Shared by promote and copy, which call the same server method. Each sets its own title, target
 * and texts after the spread; promote keeps this label, and so does copy.
 */
const promoting = { method: 'stdPromoGroup', label: 'Promote Students', icon: ArrowUpFromLine, submit: 'Add' } as const

/** The ways in which students are handed on. */
const ways = {
  promote: {
    ...promoting,
    title: 'Promote Students',
    target: 'Promote to Class',
    texts: [
      'Use this option to promote Students from this class/group to another. Only Students that are active from group will be promoted to the other group. Target class will only appear when created',
    ],
  },
  move: {
    method: 'stdMoveGroup',
    label: 'Move Students',
    icon: ArrowRightLeft,
    submit: 'Move',
    title: 'Move Students',
    target: 'Move to Class/Group',
    texts: [
      'Only Students that are active from group will be moved to the other group. Target class will only appear when created',
    ],
  },
  copy: {
    ...promoting,
    title: 'Copy Students',
    target: 'Move to Group',
    texts: [
      'Use this option to copy Students from this group to another',
      'Please make sure the to group is already created',
    ],
  },
} as const

/** Who has no day in this class yet leaves nothing there, and from today on nobody has noted anything. */
async function askWhy({ joinDate, allStd, studentName }: GroupMove, from: ClassRecord, to: ClassRecord) {
  // Takes everybody present if allStd is set, otherwise only the students picked by id.
  const moving = presentIn(from).filter(line => allStd || studentName?.includes(line.studentID!))
  // Nothing to ask if no moving student has left a trace; a given date then makes it a change,
  // none a slip. `every` is also true for an empty list, so that case ends here too.
  if (moving.every(leavesNoTrace)) return joinDate ? 'change' : 'slip'
  // Reached only if somebody has left a trace. A joinDate of today passes as a change; yesterday's
  // goes on to the question.
  if (joinDate && dayOf(joinDate) >= today()) return 'change'
  const [here, there] = [from, to].map(each => withYear(className(each), each, [from, to]))
  const title = `From ${here} to ${there}`
  if (joinDate)
    return asking.meant(`${title} on ${formatDay(joinDate)}`, {
      change: `They came to ${here} until now. Its attendance since that day holds until ${there} takes its own.`,
      slip: `They came to ${there} from that day. What the attendance of ${here} says of them since doesn’t count.`,
    })()
  // Without a date a change counts from today. The school year is named only when both classes
  // share it.
  return asking.meant(title, {
    change: `They change today${to.year === from.year ? `, within the school year ${to.year}` : ''}. Fees and attendance of ${className(from)} stay.`,
    slip: `They were never in ${className(from)}, and are in ${className(to)} from their first day there.`,
  })()
}

export function HandOn({ from, way }: { from: ClassRecord; way: keyof typeof ways }) {
  useSubscription('classes1')
  const { method, target, texts, ...words } = ways[way]
  // Copying differs from the other two ways in two places: it has no allStd field, and it accepts
  // inactive classes as targets.
  const isCopy = way === 'copy'
  const students = presentIn(from).map(({ studentID = '', studentName, rollNo }) => ({
    value: studentID,
    label: `${studentCalled({ studentName })}(RollNo:${rollNo ?? 'NA'})`,
  }))
  // The class itself is left out, so nobody can be handed on to where they already are.
  const targets = Classyear.find({ schoolID: from.schoolID, _id: { $ne: from._id } }).filter(
    each => isCopy || each.status,
  )
  return (
    <FormButton
      {...words}
      look="soft"
      schema={SchemaGroupMove}
      about={[way, from._id]}
      fields={[...(isCopy ? [] : (['allStd'] as const)), 'studentName', 'joinDate', 'toClass']}
      looks={{ studentName: { choices: students }, toClass: { label: target, choices: targets.map(each => each._id) } }}
      stamp={{ schoolID: from.schoolID, idSelected: from._id }}
      refuse={moveProblem}
      isShownFirst
      save={async move => {
        // The toast takes the awaited result, so a rejected call never reaches it and goes on to
        // the form.
        if (method !== 'stdMoveGroup') return toast.success(await call(method, move), 'Success!')
        // The `!` relies on the choices of toClass being made from this same list of targets.
        // Filter one without the other and the lookup may give undefined.
        const why = await askWhy(move, from, targets.find(each => each._id === move.toClass)!)
        // Without an answer the server is not called and nobody is moved.
        if (!why) return false
        toast.success(await call(method, move, why), 'Success!')
      }}
      done={undefined}
      failed="Some problem with  record update! "
    >
      {texts.map(text => (
        <p key={text}>{text}</p>
      ))}
    </FormButton>
  )
}

/**
 * The pick lists are outdated only once the removal has succeeded; a rejection skips that step and
 * reaches the button.
 */
export const DeleteClass = ({ of }: { of: ClassRecord }) => (
  <DeleteButton
    run={() => Classyear.remove(of._id).then(outdatePickLists)}
    done="Deleted."
    failed="You are not allowed to delete - "
  />
)
