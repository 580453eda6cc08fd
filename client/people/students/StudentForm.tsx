/*
 * Shows a form for chosen fields of a student's record and stores the changes, with a page around
 * it for those who need one. Fields about contacts are special: they are left out for viewers who
 * may not see the numbers, and a change to them by someone without the management right waits for
 * the office. Someone with a waiting change sees that one in the form instead of the stored
 * contacts. Saving is a chain of questions, each of which can stop it before anything is written.
 */
import type { LucideIcon } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useMemo } from 'preact/hooks'
import { isOwnStudent, management, teaching } from '../../../contract/access.ts'
import { contactsIn } from '../../../contract/people/contacts.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { type Student as StudentRecord, StudentSchema } from '../../../contract/people/student.ts'
import { allowed, usrRole } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { Student } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { toast } from '../../core/work/notices.ts'
import { type FormProps, RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived, NoData } from '../../kit/states.tsx'
import { askActive, askStudentLeft } from '../leaving.ts'
import { useStillIn } from '../StillIn.tsx'
import { showsContacts } from '../withheld.ts'
import { askFamily } from './askFamily.ts'

/**
 * Ties the form's types to the schema, so a wrong field name in looks or sections is found by the
 * type checker.
 */
type Form = FormProps<typeof StudentSchema, StudentRecord>
/**
 * Titles with their fields, in the order in which they are to appear.
 */
export type Sections = Record<string, readonly (keyof NonNullable<Form['looks']>)[]>

interface Props {
  /** In the side panel, whom its page is not about. */
  student?: string
  /**
   * May name contact fields freely; StudentForm filters them by what the viewer may see.
   */
  sections: Sections
  looks?: Form['looks']
  after?: () => void
}

/**
 * Applies to every use of the form. The caller's looks are spread after these and replace a
 * field's entry as a whole, without merging: a new label for allergies would lose its when
 * condition.
 */
const usualLooks: Form['looks'] = {
  picture: { label: 'Picture' },
  studentMobileNo: { label: 'Student MobileNo (please do not enter + or 0 or country code)' },
  siblingDetails: { when: { siblingSchool: true } },
  parentIsEmployeeDetails: { when: { parentIsEmployee: true } },
  allergies: {
    label: 'Describe Special Needs or Allergy or Medical needs or specially abled?',
    when: { splAbled: true },
  },
  familypicture_url: { label: 'Load Family Picture' },
  address: { input: 'lines' },
  'house.badgeId': { label: 'House' },
}

/**
 * Matches whole names at the start, also with a path behind them: "contact" and "contact.0.name"
 * count, "transportContact" does not.
 */
const isOfContacts = (field: string) => /^(contact|studentMobileNo|mailID)\b/.test(field)

/** Changes the record of the student in context, or of another. */
export function StudentForm({ student: id = state.student, sections, looks, after }: Props) {
  const asked = useSubscription('studentone', id)
  const record = Student.findOne(id)
  // The viewer's own waiting proposal, found by user id. Its contacts are laid over the record for
  // display, while record itself stays as stored.
  const own = record?.proposals?.find(each => each.userId === account.value)
  const stillIn = useStillIn(record)
  // Whoever has a change that waits goes on with that one.
  const shown = useMemo(() => (record && own ? { ...record, ...contactsIn(own) } : record), [record, own])
  // A list of contacts that came without its numbers would be saved without them.
  const offered = Object.entries(sections)
    .map(([title, fields]) => [title, fields.filter(field => showsContacts(id) || !isOfContacts(field))] as const)
    .filter(([, fields]) => fields.length)
  // Stands after the hooks, which must run in the same order in every render. Teachers and
  // management aside, only a student's own family gets past it.
  if (!allowed(teaching) && !isOwnStudent(usrRole.value, id))
    return <NoData>Only the student’s family, teachers and the office can change this.</NoData>
  return (
    <Arrived of={asked} rows={6}>
      <RecordForm
        schema={StudentSchema}
        fields={Object.fromEntries(offered)}
        looks={{ ...usualLooks, ...looks }}
        record={shown}
        {...stillIn.form}
        save={async (change, student) => {
          // Comes first, as its answer is handed on to askFamily. Returning false ends the save
          // with nothing stored.
          const meant = await askActive(change, student, askStudentLeft)
          if (!meant) return false
          // Goes by the fields that were really changed: someone who edits only the hobbies stores
          // directly, even if contacts were on view.
          const isForOffice = !allowed(management) && Object.keys(change.set ?? {}).some(isOfContacts)
          // The proposal must hold all contact fields and not just the altered ones. The change is
          // spread last, so it wins. It is altered in place, hence before answered reads it below.
          if (isForOffice) change.set = { ...contactsIn(student), ...change.set }
          // The form may have started from the viewer's own proposal. For comparison, the contacts
          // are put back to the stored ones, so the difference is measured against what is in
          // force.
          const saw = isForOffice ? { ...student, ...contactsIn(record!) } : student
          // Asks what is still open and returns the function that stores, or nothing if the person
          // gives up.
          const store = await askFamily(student, stillIn.answered(change), saw, meant)
          if (!store) return false
          // Awaited, so that the pick lists are outdated and the message about the office appears
          // only once storing has succeeded.
          await store()
          outdatePickLists()
          if (isForOffice) toast.info('Changed names, numbers and addresses of contacts wait for the school’s office.')
        }}
        after={after}
        submit="Update"
        done="Student has been updated"
        failed="Some problem with Data entered or System "
      />
    </Arrived>
  )
}

/**
 * Passes everything but title, icon and children on to the form.
 */
interface PageProps extends Props {
  title: (name: string) => string
  icon: LucideIcon
  /** Stands above the form. */
  children?: (student: StudentRecord) => ComponentChildren
}

/**
 * The form is drawn even without a record, because its subscription is what asks for the student.
 * Until then the title gets an empty name and children isn't called.
 */
export function StudentFormPage({ title, icon, children, ...form }: PageProps) {
  const student = Student.findOne(form.student ?? state.student)
  return (
    <Page title={title(student ? studentCalled(student) : '')} icon={icon}>
      {student && children?.(student)}
      <Card>
        <StudentForm {...form} />
      </Card>
    </Page>
  )
}

/**
 * Kept as literal names by as const, so that they fit the field names Sections demands. For
 * viewers who may not see contacts, the mobile number is dropped by the form.
 */
export const aboutTheFamily = [
  'modeTransport',
  'transportContact',
  'siblingSchool',
  'siblingDetails',
  'parentIsEmployee',
  'parentIsEmployeeDetails',
  'splAbled',
  'allergies',
  'studentMobileNo',
  'aboutYou',
  'yourInterests',
] as const

/**
 * Under Home only contact is subject to withholding; the address and the family picture stay, so
 * the section never vanishes for lack of rights.
 */
export const pursuitsAndHome: Sections = {
  Sports: ['sportsActParticipate', 'sportsTrain', 'sportsPartof'],
  Achievements: ['otherAchievements'],
  'Extra-curricular Activities': ['extraActParticipate', 'extraTrain', 'extraPartof'],
  'Professional Body Association': ['bodyAssociation'],
  Home: ['address', 'contact', 'familypicture_url'],
}
