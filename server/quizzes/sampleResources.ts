/*
 * Fills a sample school with eight resources, spread over five kinds of audience. The audiences
 * come from the sample's own classes, their known students and two employees; the contents are a
 * fixed list of titles, texts and addresses. The loop at the end joins the two by `rType` and adds
 * one record for each entry, signed by the principal.
 */
import { Resources } from '../../contract/quizzes/kinds.ts'
import { numberIn, type Resource } from '../../contract/quizzes/resources.ts'
import { writerOf } from '../core/rights/writer.ts'
import { sampleClasses } from '../homework/sampleClasses.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'
import { addressed } from './resources.ts'

const file = (name: string) => ({ attachURL: sampleFile(name, 'resLoad').src })
/**
 * The picture's address goes in twice: `attachURL`, as for other files, and `imageLink`.
 */
const picture = (name: string) => ({ ...file(name), imageLink: file(name).attachURL })
const link = (lurl: string) => ({ lurl, attachURL: lurl })

/** Some links and files for every kind of audience. */
export default function resources(sample: Sample) {
  // The classes must be the sample's own, since their ids and student numbers become the
  // recipients below.
  const classes = sampleClasses(sample)
  const audiences: Record<Resource['rType'], string[]> = {
    class: classes.map(({ of }) => of._id),
    student: classes.flatMap(({ known }) => known.map(student => student.studentID!)),
    staff: ['teacher', 'principal'].map(name => numberIn(writerOf(sample.as(name)).employee!.key)),
    schoolStaff: ['GRN'],
    allSchool: ['GRN'],
  }
  // The position in this list makes both the id and the date: the first entry is `GRN-resource-0`
  // at -3, the eighth `GRN-resource-7` at -31. An entry put in between renumbers those after it.
  const shared: [Resource['rType'], title: string, text: string, Partial<Resource>][] = [
    ['class', 'What to bring to the field trip', 'Pack it the evening before.', file('What to bring.pdf')],
    ['class', 'Ideas for the science fair', 'Last year’s stalls, to get you started.', picture('Science fair.jpg')],
    ['class', 'Stories to read online', 'One a week, with the family.', link('https://example.org/stories')],
    ['student', 'Practice with the times tables', 'Ten minutes a day are enough.', link('https://example.org/tables')],
    ['staff', 'The computer room', 'How the room is set up for your lessons.', picture('Computer room.jpg')],
    ['schoolStaff', 'How we hold the morning assembly', 'For whoever leads it next.', file('Morning assembly.mp4')],
    ['allSchool', 'Dress code', 'What to wear on which day.', file('Dress code.pdf')],
    ['allSchool', 'Library week', 'Readings and a book swap every afternoon.', picture('Library week.jpg')],
  ]
  const { user, name } = writerOf(sample.as('principal'))
  for (const [index, [rType, descs, text, address]] of shared.entries())
    sample.add(Resources, {
      _id: `GRN-resource-${index}`,
      schoolId: 'GRN',
      rType,
      descs,
      descl: `<p>${text}</p>`,
      ...address,
      ...addressed({ rType }, audiences[rType]),
      loadedBy: name,
      loadedUserId: user._id,
      loadedUserName: user.username,
      creationDate: sample.at(-3 - index * 4),
    })
}
