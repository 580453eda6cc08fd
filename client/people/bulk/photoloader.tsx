/*
 * Gives `FileLoader` what it needs to set photos: the columns of the sheet, `before` to tell
 * whether a photo would be replaced, and `load` to upload and store one. The kind on the line
 * decides between the student and the employee records, and anything but "Student" is looked up
 * among employees.
 */
import { ImageUp } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { Student, Teacher } from '../../core/service/caches.ts'
import { mostOfOne } from '../../core/service/pictures.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { upload } from '../../core/service/uploads.ts'
import { FileLoader } from './FileLoader.tsx'

/**
 * `before` and `load` take their cells by position, so a column put in between must be added to
 * their parameters too.
 */
const columns = {
  action: ['Flag', ['Update']],
  number: 'Student/Emp ID',
  kind: ['Teacher/Emp', ['Student', 'Employee']],
  path: 'Directory path',
  file: 'File Name',
  internal: 'Internal File Name',
} as const

/**
 * In the school "ab" the number "12" is looked up as "ab-12".
 */
const written = (number = '') => ({ _id: { $alike: `${state.school}-${number}` } })

function before([, number, kind]: string[]) {
  const photo =
    kind === 'Student' ? Student.findOne(written(number))?.picture : Teacher.findOne(written(number))?.picture_url
  return photo ? 'the present photo' : ''
}

async function load([, number, kind, path]: string[], file: File) {
  const id = (kind === 'Student' ? Student.findOne(written(number)) : Teacher.findOne(written(number)))?._id
  // Checked ahead of the upload, so a wrong number leaves no stray picture behind. `FileLoader`
  // shows the message beside the line.
  if (!id) throw new Error('The school has nobody with this id.')
  const photo = (await upload(file, { directive: 'avatarLoad', ...mostOfOne }))[0]!
  // The two records keep different shapes: a student only the `src`, an employee the whole upload
  // result.
  if (kind === 'Student') await Student.update(id, { set: { picture: photo.src } }, null)
  else await Teacher.update(id, { set: { picture_url: photo } }, null)
  return `for ${kind} ${number} from ${path}/${file.name}`
}

/** Sets the photos of many students and employees at once. */
export default function Photoloader() {
  useSubscription('studentshortlist')
  useSubscription('teachers')
  return (
    <FileLoader
      title="Loading Photo for Teacher/Student : "
      icon={ImageUp}
      notes={[
        '(Note - existing data, if it exists, will be overwritten if you select Update Application)',
        '(Use Choose file all the image files on your local computer. Mention the image name in sheet. Each of the image mentioned on the sheet should match the chosen file',
      ]}
      dtype="photoloader"
      flag="Update"
      accept="image/*"
      unknownNames="One or more file names is wrong "
      of={{ columns, key: ['number', 'kind'], needs: ['number', 'kind', 'path'] }}
      before={before}
      load={load}
    />
  )
}
