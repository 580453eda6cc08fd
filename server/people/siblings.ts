import { teaching } from '../../contract/access.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, Refused, signedIn } from '../core/rights/access.ts'
import { isSiblingLine, siblingLine } from './names.ts'

/** Brothers and sisters at the school, whom each record of a family names. */

/** Notes on a student's record who else of the family is at the school. */
function addSiblings(store: Records, { _id, siblingIds = [], siblingDetails = '' }: Student, family: Student[]) {
  const siblings = family.filter(each => each._id !== _id)
  const others = siblingDetails.split('\n').filter(line => line && !siblings.some(each => isSiblingLine(line, each)))
  store.update(Students, _id, {
    set: {
      siblingSchool: true,
      siblingIds: [...new Set([...siblingIds, ...siblings.map(each => each.studentID)])],
      siblingDetails: [...others, ...siblings.map(siblingLine)].join('\n'),
    },
  })
}

const namesSibling = ({ siblingSchool, siblingDetails = '' }: Student, { studentName = '' }: Student) =>
  !!siblingSchool && siblingDetails.includes(studentName.split(' ')[0]!)

/** Takes one child off another's record. */
function unlink(store: Records, { _id, siblingIds = [], siblingDetails = '' }: Student, gone: Student) {
  const lines = siblingDetails.split('\n').filter(line => line && !isSiblingLine(line, gone))
  const set = {
    siblingIds: siblingIds.filter(id => id !== gone.studentID),
    siblingDetails: lines.join('\n'),
    siblingSchool: lines.length > 0,
  }
  store.update(Students, _id, { set })
}

/** Whoever was named by a slip and is taken out again names this one no longer either. */
export function unlinkSiblings(store: Records, student: Student, before: Student) {
  const { _id, schoolID, siblingIds = [] } = student
  const named = siblingIds.flatMap(id => store.get(Students, `${schoolID}-${id}`) ?? [])
  const gone = named.filter(each => namesSibling(before, each) && !namesSibling(student, each))
  if (!gone.length) return
  const set = { siblingIds: siblingIds.filter(id => !gone.some(each => each.studentID === id)) }
  store.update(Students, _id, { set })
  for (const sibling of gone) unlink(store, sibling, student)
}

/** The number of a deleted record may be given again. */
export function forgetSibling(store: Records, student: Student) {
  const { schoolID, studentID } = student
  for (const sibling of store.find(Students, { schoolID, siblingIds: studentID })) unlink(store, sibling, student)
}

export const methods: Handlers = {
  addSibling: signedIn(({ store, is, isOwnStudent, opensStudent, studentOf }, link) => {
    const student = studentOf(link.studentId)
    const keepsRecord = is(teaching) && opensStudent(student._id, 'staff')
    if (!keepsRecord && !isOwnStudent(student._id)) throw new Refused()
    const siblings = link.sibling.map(id => {
      const found = store.get(Students, `${student.schoolID}-${id}`)
      if (!found || (!keepsRecord && !isOwnStudent(found._id))) throw new Refused()
      return found
    })
    const all = [student, ...siblings]
    for (const each of all) addSiblings(store, each, all)
    return 'Sibling information has been updated'
  }),
}
