import { FileSpreadsheet, Pencil, School } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useMemo } from 'preact/hooks'
import { management, teaching } from '../../../contract/access.ts'
import type { Change } from '../../../contract/change.ts'
import { AbtClass, type Classyear as ClassRecord, type RollLine } from '../../../contract/classes/classyear.ts'
import { className } from '../../../contract/classes/names.ts'
import type { Meant } from '../../../contract/meant.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { FeatureName } from '../../../contract/setup/features.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { leads } from '../../core/school/leads.ts'
import { fromPickLists, outdatePickLists } from '../../core/school/pickLists.ts'
import { Classyear } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import { askFees, useOpening } from '../../fees/index.ts'
import { type FormProps, RecordForm } from '../../kit/form/RecordForm.tsx'
import { HiddenNote } from '../../kit/HiddenNote.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing, NoData } from '../../kit/states.tsx'
import { askOffRoll } from '../../people/index.ts'

/** A class for a page that sets it up: whole, and with the lists to choose from as they are now. */
export function useClassToSetUp(id: string | undefined) {
  useMemo(outdatePickLists, [])
  useSubscription('feetemplate')
  const asked = useSubscription('classesone', id)
  return { asked, of: id && asked.ready && !asked.error ? Classyear.findOne(id) : undefined }
}

interface Props {
  title: string
  /** The class's name stands before the title. */
  named?: boolean
  /** The page that this one is the form of. It has no class menu then. */
  back?: string
  wide?: boolean
  /** What shows its content to families. */
  feature?: FeatureName
  add?: (to: ClassRecord) => ComponentChildren
  children: (of: ClassRecord) => ComponentChildren
}

/** The frame of the pages on which the class in context is set up. What they show is what they change. */
export function ClassPage({ title, named, back, wide, feature, add, children }: Props) {
  const { asked, of } = useClassToSetUp(state.class)
  const toList = (
    <a class="btn btn-ghost" href={back}>
      Back to the list
    </a>
  )
  return (
    <Page
      title={named && of ? `${className(of)} ${title}` : title}
      icon={School}
      about={formatcls(state.class)}
      classMenu={!back}
      actions={back ? toList : of && add?.(of)}
      wide={wide}
    >
      {feature && <HiddenNote of={feature} />}
      {of ? children(of) : <Missing of={asked}>This class no longer exists.</Missing>}
    </Page>
  )
}

export const mayEdit = () => allowed(teaching)
export const mayStaff = (aClass: ClassRecord) => mayEdit() && leads(aClass)

type Save = (change: Change<ClassRecord>, of: ClassRecord, meant: Meant | undefined) => unknown

const update: Save = (change, of, meant) => Classyear.update(of._id, change, of, meant)

type Answered = Meant | 'unasked' | undefined

/** Taking a line out of a list is a removal, and is asked about as one. */
async function askOfMembers({ set = {} }: Change<ClassRecord>, aClass: ClassRecord): Promise<Answered> {
  const lacks = (sent: { _id?: string }[] | undefined) => (member: { _id?: string }) =>
    sent?.every(each => each._id !== member._id)
  const students = aClass.studentList?.filter(lacks(set.studentList)) ?? []
  const staff = aClass.classTeacher?.filter(lacks(set.classTeacher)).map(each => each.teacherName) ?? []
  const isSure = () => asking.toDelete(`This removes from the class: ${staff.join(', ')}`, 'Yes, remove!')()
  if (staff.length && !(await isSure())) return undefined
  if (students.length) return askOffRoll(students, className(aClass))
  const others = set.studentList?.filter(line => hasOtherElectives(line, aClass)) ?? []
  return others.length ? askElectives(others.map(studentCalled).join(', ')) : 'unasked'
}

/** Without an answer nothing is saved. One save either corrects or changes. */
async function askWhy(change: Change<ClassRecord>, aClass: ClassRecord): Promise<Meant | undefined> {
  const members = await askOfMembers(change, aClass)
  const fees = members && (await askFees(change, aClass))
  if (!members || !fees) return undefined
  const [meant = 'change', other = meant] = [members, fees].filter(each => each !== 'unasked')
  if (meant === other) return meant
  toast.info('Please save what was a mistake and what changes now one after the other.', 'Two things at once')
  return undefined
}

function hasOtherElectives({ _id, electives = [] }: RollLine, { studentList }: ClassRecord) {
  const before = studentList?.find(line => line._id === _id)?.electives
  return !!before?.length && before.join() !== electives.join()
}

const askElectives = (students: string) =>
  asking.meant(`Electives of ${students}`, {
    change: 'Changed today. Tests until now count for the former ones.',
    slip: 'Were entered wrongly. All tests count for the new ones.',
  })()

/** What families owe hangs on these. */
const charging = /^(feeTemplate|busStop|studentList)\b/

export interface ClassFormProps extends Omit<Partial<FormProps<typeof AbtClass, ClassRecord>>, 'save'> {
  of: ClassRecord
  may?: boolean
  save?: Save
}

/** Fields of a class. In its lists people choose only codes: names and descriptions come from the school's lists. */
export function ClassForm({ of, may = mayEdit(), save = update, ...form }: ClassFormProps) {
  const open = useOpening()
  if (!may) return <NoData>You are not authorized!</NoData>
  const isOffice = allowed([...management, 'gpsadmin'])
  // Some forms have theirs under titles.
  const names: string[] = Object.values(form.fields ?? []).flat()
  return (
    <Card>
      <RecordForm
        schema={AbtClass}
        record={of}
        isShownFirst={isOffice && names.some(field => charging.test(field))}
        stamp={fromPickLists}
        save={async (change, record) => {
          const meant = await askWhy(change, record)
          if (!meant || (await save(change, record, meant)) === false) return false
          if (isOffice && (change.set?.feeTemplate || change.set?.busStop)) void open()
          return undefined
        }}
        submit="Save"
        done="Update done"
        failed="Some problem with Data entered or System "
        {...form}
      />
    </Card>
  )
}

/** A page that is one form of the class. */
export const formPage =
  (page: () => Omit<Props, 'children'>, form: (of: ClassRecord) => Omit<ClassFormProps, 'of'>) => () => (
    <ClassPage {...page()}>{of => <ClassForm of={of} {...form(of)} />}</ClassPage>
  )

interface WaysProps {
  sheet: [label: string, address: string]
  form: string
}

/** The ways in which a list of the class is changed. */
export const Ways = ({ sheet: [label, address], form }: WaysProps) => (
  <div class="flex flex-wrap gap-2">
    <a class="btn btn-soft" href={form}>
      <Pencil size={18} /> Use Form to update
    </a>
    <a class="btn btn-soft" href={address}>
      <FileSpreadsheet size={18} /> {label}
    </a>
  </div>
)
