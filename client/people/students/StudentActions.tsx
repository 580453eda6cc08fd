/*
 * Offers the tiles for what can be done about a student and carries out the weightier ones.
 * Leaving the school and leaving a class are run by useAction: a reason for refusal is checked,
 * questions are asked, and only then does the server get the change. Both use one call and one way
 * onwards, since a teacher may lose sight of the child's page through them. Adding a sibling opens
 * a dialog whose choices depend on who asks, and the certificate is printed from lines that can be
 * corrected first.
 */
import { HeartHandshake, ListPlus, Pencil, ScrollText, UserMinus, UserPlus, UserX } from 'lucide-preact'
import { management, teaching } from '../../../contract/access.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { formatDay, today } from '../../../contract/days.ts'
import type { Meant } from '../../../contract/meant.ts'
import { mainAmong } from '../../../contract/people/mainClass.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { SiblingLink } from '../../../contract/people/siblings.ts'
import type { Student } from '../../../contract/people/student.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { openPrintPage } from '../../core/navigation/printing.ts'
import { go } from '../../core/navigation/router.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ownLists } from '../../core/person/own.ts'
import { allowed, mayRunClass, school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { chkeqgender } from '../../core/school/helpers.ts'
import { call } from '../../core/service/connection.ts'
import { asking, useAction } from '../../core/work/actions.ts'
import { ask, toast } from '../../core/work/notices.ts'
import { Dialog } from '../../kit/Dialog.tsx'
import { useOpen } from '../../kit/DialogButton.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Tiles } from '../../kit/Tiles.tsx'
import { askOffClass, askStudentLeft } from '../leaving.ts'

/**
 * Two sorts of condition meet here: isStaff comes from the caller, while the rights are looked up
 * inside.
 */
interface Props {
  of: Student
  /** The person acts for the school. */
  isStaff: boolean
  /**
   * The caller keeps the state of the extra details; this component only reports the press.
   */
  onMore: () => void
}

/** What can be done about a student. */
export function StudentActions({ of, isStaff, onMore }: Props) {
  const linking = useOpen()
  // The one call behind both actions. With 'change' no class is given and the student's status is
  // meant; with 'remove' the class id and the reason go along. The date is taken when the call is
  // made, not when the tiles are drawn.
  const change = (action: 'change' | 'remove', classId?: string, why?: Meant) =>
    call('changeStd', of._id, of.studentID, classId, state.school!, action, new Date(), why)
  /** A teacher sees the child's page only while it is in the class: afterwards the way leads to the list of that class. */
  const known = of.currClasses?.find(each => mayRunClass(each.classId))
  // Management stays on the page, as the || stops there. Everyone else is led to the list of the
  // first class they may run.
  const after = () => allowed(management) || go(linkTo('/clsStudentlist', { class: known?.classId }))

  // For a student who is already inactive, refused holds a text instead of false.
  const leaveSchool = useAction({
    refused: !of.status && 'Already in inactive status  ',
    ask: askStudentLeft,
    run: () => change('change'),
    after,
    done: ['Status Changed!', 'Status changed to Inactive for the student.'],
  })

  // Turned into choices with the id as value. The description falls back to cls only if it is
  // undefined, and withYear gets the whole list besides the single class.
  const classes = (of.currClasses ?? []).map(
    ({ classId = '', cls = '', classDescription = cls, year }, _index, all) => ({
      value: classId,
      label: withYear(classDescription, { year }, all),
    }),
  )
  // Refused from the start without any class, so the choice below has at least one entry and
  // classes[0] exists.
  const leaveClass = useAction({
    refused: !classes.length && `${studentCalled(of)} is in no class or group.`,
    // Two questions in a row: which class, then why. Giving up at either one leaves why without a
    // value, and the action ends there.
    async ask() {
      const classId = await asking.choice('Remove from Class', classes, {
        label: 'Group/Class',
        value: classes[0]?.value,
        confirm: 'Remove',
        danger: true,
      })()
      // The choice returns only the id, so the entry is looked up again for its label, which the
      // second question and the final message need.
      const chosen = classes.find(each => each.value === classId)
      const why = chosen && (await askOffClass(studentCalled(of), chosen.label))
      return why && { ...chosen, why }
    },
    // Here value is the class id, from the chosen entry that ask returned together with why.
    run: ({ value, why }) => change('remove', value, why),
    after,
    // The second argument is what ask returned, so the message can name the class although the
    // student is no longer in it.
    done: (_, { label }) => `${studentCalled(of)} is no longer in ${label}.`,
    toast: true,
  })

  // Both are needed: acting for the school, and the right to teach. The certificate asks only for
  // the first.
  const mayChange = isStaff && allowed(teaching)
  return (
    <>
      <Tiles
        of={[
          { icon: Pencil, lines: ['Edit Student', 'Details'], href: '/stdInfoUpd' },
          { icon: ListPlus, lines: ['View More', 'Details'], onPress: onMore },
          {
            icon: HeartHandshake,
            lines: ['Special', 'Needs'],
            onPress: () => void slidePanel.showPanel('student2med'),
          },
          {
            icon: UserPlus,
            lines: ['Add', 'Sibling'],
            onPress: linking.open,
          },
          { icon: UserX, lines: ['Change', 'Status'], onPress: leaveSchool, when: mayChange },
          { icon: UserMinus, lines: ['Remove', 'from Class'], onPress: leaveClass, when: mayChange },
          { icon: ScrollText, lines: ['Bonafide', 'Certificate'], onPress: () => printCertificate(of), when: isStaff },
        ]}
      />
      {linking.shown && <Siblings of={of} isStaff={mayChange} onClose={linking.close} />}
    </>
  )
}

/**
 * Its isStaff is given mayChange, so it is stricter than the prop of the same name above. The ids
 * in a family's list begin with the school's id and one separating character, which slice removes:
 * for the school "abc", "abc-12" becomes "12". The student is left out, as nobody is their own
 * sibling.
 */
function Siblings({ of, isStaff, onClose }: { of: Student; isStaff: boolean; onClose: () => void }) {
  // Families know only their own children here.
  const own = (ownLists()?.stdlist ?? [])
    .filter(({ id }) => id !== of._id)
    .map(({ id, studentName }) => ({ value: id.slice(of.schoolID.length + 1), label: studentName }))
  // Staff pick from the list of students, families from their other children. A family without any
  // gets a hint and no empty form.
  return (
    <Dialog title="Add Sibling Information" onClose={onClose} light={false}>
      {isStaff || own.length ? (
        <RecordForm
          schema={SiblingLink}
          fields={['sibling']}
          looks={{ sibling: { choices: isStaff ? { pick: 'stdlist' } : own } }}
          stamp={{ studentId: of._id }}
          save={async link => {
            // The server's reply is the text of the message. If the call fails, the lines after it
            // are skipped and the dialog stays open, with what was entered.
            toast.success(await call('addSibling', link), 'Success!')
            onClose()
          }}
          submit="Add"
          done=""
          failed="Some problem with  record update!"
        />
      ) : (
        <p>Please ask the school’s office to add brothers and sisters whom you don’t see at home.</p>
      )}
    </Dialog>
  )
}

/** Asks for what the certificate is to say, beginning with what the records know. */
async function printCertificate({ studentName = '', gender, contact, dob, currClasses = [], status }: Student) {
  const main = mainAmong(currClasses)
  // The keys are the labels of the inputs, and their order is the order in the dialog. Missing
  // values begin as an empty text, so they can be filled in by hand. The guardian is the first
  // contact in the list.
  const lines = {
    'Print Date': formatDay(today()),
    'Student Name': studentName,
    Relationship: chkeqgender(gender, 'Female') ? 'D/o.' : 'S/o.',
    'Guardian Name': contact?.[0]?.name ?? '',
    DOB: formatDay(dob),
    Class: [main?.class1, main?.section].filter(Boolean).join(' '),
    'Academic Year': school()?.currYear ?? '',
  }
  // Everything can still be changed before printing. For a student who has left, a warning is
  // shown, but the certificate isn't refused.
  const certified = await ask({
    title: 'Bonafide Certificate',
    text: !status && `${studentName} has left the school. The certificate says “is a bonafide student” all the same.`,
    inputs: Object.entries(lines).map(([label, value]) => ({ label, value })),
    confirm: 'OK',
    cancel: 'Cancel',
  })
  // Whatever was entered goes to the print page; if the dialog is cancelled, nothing opens.
  if (certified) openPrintPage('/stdBonafide', certified)
}
