import { BookOpen } from 'lucide-preact'
import { meanings } from '../../contract/meant.ts'
import { SchlCourse, Subjects } from '../../contract/setup/masters.ts'
import { MasterList } from '../kit/masters/MasterList.tsx'
import { master } from '../kit/masters/master.ts'
import { RecordDetails } from '../kit/RecordDetails.tsx'

const subjects = master(Subjects, {
  create: { title: 'Create Course/Subject', wide: true },
  update: {
    wide: true,
    copied: { fields: ['subject'], ...meanings.subject },
  },
  deleted: 'Subject/Course has been deleted.',
})

/** What the school teaches. Classes choose their subjects from these. */
export default function SchoolCourse() {
  return (
    <MasterList
      of={subjects}
      title="Subject/Course List"
      icon={BookOpen}
      add="Add Subject"
      load="/inputdata/6"
      card={({ subject }) => subject}
      view={{ title: 'View Course/Subject', show: subject => <Subject of={subject} /> }}
    />
  )
}

const Subject = ({ of }: { of: SchlCourse }) => (
  <RecordDetails
    schema={SchlCourse}
    of={of}
    fields={['subject', 'subjectCategory', 'assessmentType', 'applicableFor', 'overview', 'content']}
    looks={{
      assessmentType: { choices: [] },
      applicableFor: { label: 'Who Can Attend/Applicable for' },
      overview: { label: 'Overview of Subject/Course' },
    }}
  />
)
