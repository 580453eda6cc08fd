/*
 * Lists the school's subjects as cards and offers dialogs to create, change, view and delete them.
 * The wording and settings of these dialogs sit in `subjects`, and MasterList draws the page from
 * it. A card shows just the subject's name; the rest appears when Subject fills the view.
 */
import { BookOpen } from 'lucide-preact'
import { meanings } from '../../contract/meant.ts'
import { type SchlCourse, Subjects } from '../../contract/setup/masters.ts'
import { Details, Texts } from '../kit/Details.tsx'
import { Html } from '../kit/Html.tsx'
import { MasterList } from '../kit/masters/MasterList.tsx'
import { master } from '../kit/masters/master.ts'

/**
 * Made once when the module loads, so each render hands MasterList the same object.
 */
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

/**
 * The three long texts are kept as HTML and so go through Html. An empty one passes on its falsy
 * value instead of an element, so it can be told from a text that is there.
 */
const Subject = ({ of }: { of: SchlCourse }) => (
  <div class="grid gap-4">
    <Details
      of={[
        ['Subject', of.subject],
        ['Subject Category', of.subjectCategory],
        ['Assessment Type', of.assessmentType],
      ]}
    />
    <Texts
      of={[
        ['Who Can Attend/Applicable for', of.applicableFor && <Html of={of.applicableFor} />],
        ['Overview of Subject/Course', of.overview && <Html of={of.overview} />],
        ['Content/Syllabus of Subject/Course', of.content && <Html of={of.content} />],
      ]}
    />
  </div>
)
