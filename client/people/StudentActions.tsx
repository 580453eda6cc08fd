/*
 * Lays out the tiles for one student and carries out what they start. Changing the status and
 * removing from a class both go through the one task `change`, which calls `changeStd`, and each
 * asks the person first. The sibling dialog lives beside the tiles and is mounted by the signal
 * `linking`. The certificate writes nothing to the records: its lines are gathered from the
 * student, put up for correction, and handed to a print page.
 */
import { useSignal } from '@preact/signals'
import { HeartHandshake, ListPlus, Pencil, ScrollText, UserMinus, UserPlus, UserX } from 'lucide-preact'
import { teaching } from '../../contract/access.ts'
import { dayOf, today } from '../../contract/days.ts'
import { SiblingLink } from '../../contract/people/siblings.ts'
import type { Student } from '../../contract/people/student.ts'
import { call } from '../core/connection.ts'
import { chekms, chkeqgender } from '../core/helpers.ts'
import { ask, confirm, tell, toast } from '../core/notices.ts'
import { openPrintPage } from '../core/printing.ts'
import { allowed, school, usrRole } from '../core/session.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { state } from '../core/state.ts'
import { useTask } from '../core/tasks.ts'
import { Dialog } from '../kit/Dialog.tsx'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Tiles } from '../kit/Tiles.tsx'

interface Props {
  of: Student
  /** The person acts for the school. */
  isStaff: boolean
  /**
   * Called by the "View More" tile; what then opens is up to the parent.
   */
  onMore: () => void
}

/** What can be done about a student. */
export function StudentActions({ of, isStaff, onMore }: Props) {
  const linking = useSignal(false)
  // Shared by `leaveSchool` and `leaveClass`. Both go on to their success message only if the
  // awaited result is truthy, so a failed call must not yield a truthy value.
  const change = useTask(
    async (action: 'change' | 'remove', classId: string) => {
      await call('changeStd', of._id, of.studentID, classId, state.school!, action, new Date())
    },
    { failed: 'Problem : ' },
  )

  const leaveSchool = async () => {
    // A falsy status counts as inactive already, so neither the question nor the call is repeated.
    if (!of.status) return tell('Error!', 'Already in inactive status  ')
    const text =
      'Change Status to Inactive only when a Student has left School. This will also remove Student from other classes if present in them.'
    if (!(await confirm('Are you sure?', text, 'Yes, Change status to inactive!'))) return
    if (await change('change', '')) void tell('Status Changed!', 'Status changed to Inactive for the student.')
  }

  const leaveClass = async () => {
    // `cls` is taken out before `classDescription` because it serves as its default. An entry with
    // the class id "7", `cls` "5A" and no description becomes the choice "5A" with the value "7".
    const classes = (of.currClasses ?? []).map(({ classId = '', cls = '', classDescription = cls }) => ({
      value: classId,
      label: classDescription,
    }))
    // The first class is the preselected choice, and its absence ends the matter before a dialog
    // with an empty list could open.
    const [first] = classes
    if (!first) return tell('Remove from Class', `${of.studentName} is in no class or group.`)
    const answer = await ask({
      title: 'Remove from Class',
      inputs: [{ label: 'Group/Class', type: 'select', choices: classes, value: first.value }],
      confirm: 'Remove',
      cancel: 'Cancel',
      danger: true,
    })
    // `answer[0]` is the value of the only input, hence a class id. The label is looked up in
    // `classes`, the list made before the removal, so the name is still found once the student's
    // record has lost that class.
    if (answer && (await change('remove', answer[0]!)))
      toast.success(
        `${of.studentName} is no longer in ${classes.find(each => each.value === answer[0])!.label}.`,
        'Done!',
      )
  }

  // Acting as staff isn't enough for changing the status or the class: the `teaching` access is
  // needed too. The certificate asks for `isStaff` alone.
  const mayChange = isStaff && allowed(teaching)
  return (
    <>
      <Tiles
        of={[
          {
            icon: Pencil,
            lines: ['Edit Student', 'Details'],
            href: '/stdInfoUpd',
            when: chekms('studentInfo', state.role),
          },
          { icon: ListPlus, lines: ['View More', 'Details'], onPress: onMore },
          {
            icon: HeartHandshake,
            lines: ['Special', 'Needs'],
            onPress: () => void slidePanel.showPanel('student2med'),
          },
          {
            icon: UserPlus,
            lines: ['Add', 'Sibling'],
            onPress: () => {
              linking.value = true
            },
          },
          { icon: UserX, lines: ['Change', 'Status'], onPress: leaveSchool, when: mayChange },
          { icon: UserMinus, lines: ['Remove', 'from Class'], onPress: leaveClass, when: mayChange },
          { icon: ScrollText, lines: ['Bonafide', 'Certificate'], onPress: () => printCertificate(of), when: isStaff },
        ]}
      />
      {linking.value && (
        <Siblings
          of={of}
          isStaff={isStaff}
          onClose={() => {
            linking.value = false
          }}
        />
      )}
    </>
  )
}

/**
 * Staff pick the sibling from `stdlist`, others from their own children without this student. The
 * choices hold the id without its school prefix: with the school id "ab", "ab-12" is cut after
 * three characters and gives "12". This relies on the child's id beginning with a prefix of that
 * same length.
 */
function Siblings({ of, isStaff, onClose }: { of: Student; isStaff: boolean; onClose: () => void }) {
  // Families know only their own children here.
  const own = (usrRole.value?.alist?.addInfo?.stdlist ?? [])
    .filter(({ id }) => id !== of._id)
    .map(({ id, studentName }) => ({ value: id.slice(of.schoolID.length + 1), label: studentName }))
  return (
    <Dialog title="Add Sibling Information" onClose={onClose} light={false}>
      {isStaff || own.length ? (
        <RecordForm
          schema={SiblingLink}
          fields={['sibling']}
          looks={{ sibling: { choices: isStaff ? { pick: 'stdlist' } : own } }}
          stamp={() => ({ studentId: of._id })}
          save={async link => {
            // Closing comes after the awaited call, so a rejected one skips it and the dialog
            // stays open with what was entered.
            toast.success(await call('addSibling', link), 'Success!')
            onClose()
          }}
          submit="Add"
          failed="Some problem with  record update!"
        />
      ) : (
        <p>Please ask the school’s office to add brothers and sisters whom you don’t see at home.</p>
      )}
    </Dialog>
  )
}

/** Asks for what the certificate is to say, beginning with what the records know. */
async function printCertificate({ studentName = '', gender, contact, dob, currClasses = [] }: Student) {
  // With several entries of the type "Main" the last one counts: 4 A followed by 5 B prints "5 B".
  // With none, the class line starts empty.
  const main = currClasses.findLast(each => each.type === 'Main')
  // The keys are the labels of the dialog, and their order is the order of its inputs. Only the
  // answers go on to the print page, without labels, so moving, adding or dropping a line here
  // also shifts what that page receives.
  const lines = {
    'Print Date': today(),
    'Student Name': studentName,
    Relationship: chkeqgender(gender, 'Female') ? 'D/o.' : 'S/o.',
    'Gaurdian Name': contact?.[0]?.name ?? '',
    DOB: dob ? dayOf(dob) : '',
    Class: [main?.class1, main?.section].filter(Boolean).join(' '),
    'Academic Year': school()?.currYear ?? '',
  }
  const ssleprint = await ask({
    title: 'Bonafide Certificate',
    inputs: Object.entries(lines).map(([label, value]) => ({ label, value })),
    confirm: 'OK',
    cancel: 'Cancel',
  })
  if (ssleprint) openPrintPage('/stdBonafide', { ssleprint })
}
