/*
 * Gives `FileLoader` the columns and the `load` for adding resources. For each line, `load` works
 * out the audience, uploads the file and then inserts one resource that points to it.
 */
import { FolderUp } from 'lucide-preact'
import type { Resource } from '../../../contract/quizzes/resources.ts'
import { state } from '../../core/person/state.ts'
import { ResGallery } from '../../core/service/caches.ts'
import { upload } from '../../core/service/uploads.ts'
import { FileLoader } from './FileLoader.tsx'

/**
 * Serves both as the choices of the column and as the check in `load`, so a new kind also needs
 * its case in `audienceOf`.
 */
const kinds = ['student', 'staff', 'class', 'schoolStaff', 'allSchool'] as const

const columns = {
  action: ['Flag', ['Insert']],
  kind: ['Load For', kinds],
  ids: 'Student/EmpID/ClassId',
  short: 'Short Description',
  long: 'Long Description',
  path: 'Directory path',
  file: 'File Name',
} as const

/**
 * Only class ids get the school in front. For the kind "class", "5A, 6B," in the school "ab" gives
 * "ab-5A" and "ab-6B"; the blank after the last comma is dropped. At most one of the three lists
 * is filled, so flattening them yields just the ids of this kind. The two kinds for a whole school
 * ignore what was typed.
 */
function audienceOf(rType: Resource['rType'], typed: string, school: string) {
  const ids = typed.split(',').flatMap(id => id.trim() || [])
  const lists = {
    typeIdStudent: rType === 'student' ? ids : [],
    typeIdStaff: rType === 'staff' ? ids : [],
    typeIdClass: rType === 'class' ? ids.map(id => `${school}-${id}`) : [],
  }
  const typeId = rType === 'schoolStaff' || rType === 'allSchool' ? [school] : Object.values(lists).flat()
  if (!typeId.length) throw new Error('Student/EmpID/ClassId is empty.')
  return { rType, typeId, ...lists }
}

async function load([, loadFor, ids = '', descs, descl]: string[], file: File) {
  const schoolId = state.school!
  const rType = kinds.find(kind => kind === loadFor)
  if (!rType) throw new Error('Load For is empty.')
  // Comes before the upload because it throws when ids are needed and none is given; no file is
  // sent for such a line.
  const audience = audienceOf(rType, ids, schoolId)
  const { src } = (await upload(file, { directive: 'avatarLoad' }))[0]!
  // An empty short description falls back to the name of the file.
  await ResGallery.insert({ schoolId, ...audience, descs: descs || file.name, descl, lurl: src, attachURL: src })
  return src
}

/** Adds many files to the resources of students, employees, classes or the whole school. */
export default function Resourceloader() {
  return (
    <FileLoader
      title="Loading Files to Staff/Student : "
      icon={FolderUp}
      notes={[
        '(Note - Only insert is possible, Delete has to be done going to the resources)',
        '(Keep the files to load in a directory on your local computer and choose all the files . Mention the file name in sheet. Each of the filename mentioned on the sheet should match at least one file chosen earlier',
      ]}
      dtype="resourceloader"
      flag="Insert"
      unknownNames="One or more file names is wrong or missing "
      of={{ columns, key: [], needs: [] }}
      load={load}
    />
  )
}
