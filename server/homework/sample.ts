/*
 * Fills the sample school with homework, answers and class work, built from the texts in tasks and
 * works. The default function runs through the classes of sampleClasses, adding each task with
 * fitting answers and then the class work, and afterwards puts the same tasks into the repository
 * for one class of each grade. Days count from today, so some work is always over and some still
 * open. Ids are made of class, kind and position, which ties answers and repository copies to
 * their homework.
 */
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { active, type Classwork, closed, draft } from '../../contract/homework/classwork.ts'
import type { HomeWork } from '../../contract/homework/homework.ts'
import { ClassworkItems, HomeWorkAnswers, HomeWorks, RepositoryHomeWorks } from '../../contract/homework/kinds.ts'
import { writerOf } from '../core/rights/writer.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'
import { begun, postOn } from './classwork.ts'
import { authored } from './content.ts'
import { assigned, type Days, oneOfEachGrade, type SampleClass, sampleClasses, topicIn } from './sampleClasses.ts'

/**
 * Leaving something out has a meaning: without days the item stays hidden and gets no answers,
 * without marks it is practice that is not evaluated.
 */
interface Task {
  about: [subId: string, lesson: string, title: string]
  days?: Days
  text: string
  solution: string
  marks?: number
  picture?: string
}

/**
 * A task's position becomes part of its `_id` and of the sourceId of its repository copy, so
 * reordering the list changes both. The second of the days decides what is over: -3 is, while 0,
 * due today, is still open.
 */
const tasks: Task[] = [
  {
    about: ['MAT', 'Fractions', 'Equal fractions'],
    days: [-20, -16],
    text: 'Write three fractions that are equal to 2/3. Draw one of them as a bar.',
    solution: '4/6, 6/9 and 8/12. Top and bottom are multiplied by the same number.',
    marks: 10,
  },
  {
    about: ['SCI', 'Plants', 'Parts of a plant'],
    days: [-14, -10],
    text: 'Choose a plant in the picture of our garden. Name its parts and say what each does.',
    solution: 'Roots take in water, the stem carries it, leaves make food and flowers make seeds.',
    picture: 'School garden.jpg',
  },
  {
    about: ['ENG', 'Letters', 'A letter to a friend'],
    days: [-7, -3],
    text: 'Write to a friend about a day that you will not forget. Mind the greeting and the closing.',
    solution: 'Dear Meera, last Sunday we sailed across the lake. Do come along next time! Yours, Anu',
    marks: 10,
  },
  {
    about: ['MAT', 'Fractions', 'Adding fractions'],
    days: [-3, 0],
    text: 'Work out 1/4 + 2/4, 1/3 + 1/6 and 2/5 + 3/10. Show each step.',
    solution: '3/4, 1/2 and 7/10.',
    marks: 6,
  },
  {
    about: ['SCI', 'Water', 'Where our water comes from'],
    days: [-2, 4],
    text: 'Follow a drop from the lake to the tap at home. Draw its way and send a photo of your drawing.',
    solution: 'Lake, pump, filter beds, water tower, pipes, tap.',
    marks: 10,
    picture: 'Lake water.jpg',
  },
  {
    about: ['MAT', 'Shapes', 'Angles at home'],
    days: [-1, 6],
    text: 'Find five right angles in your home, and two angles that are smaller.',
    solution: 'Door, book, tile, window and table. Open scissors and a slice of cake.',
  },
  {
    about: ['MAT', 'Measures', 'How far is it to school?'],
    text: 'Count your steps to the school gate or the bus stop. Measure one step and work out the distance.',
    solution: '400 steps of 60 cm are 240 m.',
    marks: 5,
  },
]

/**
 * Used for class items and repository copies alike, so it holds nothing about dates, class or
 * author. Marks of 10 give an evaluated 'Assignment' with maxCredits 10; no marks give a
 * 'Practice' with evaluated false.
 */
function contentOf(aClass: Classyear, { about: [subId, lesson, shortDesc], text, solution, marks, picture }: Task) {
  return {
    ...topicIn(aClass, subId, lesson),
    shortDesc,
    docType: marks ? 'Assignment' : 'Practice',
    longDesc: `<p>${text}</p>`,
    ansDesc: `<p>${solution}</p>`,
    attachURL1: picture && sampleFile(picture, 'otherLoad').src,
    evaluated: !!marks,
    maxCredits: marks,
    reuse: true,
  }
}

/** Homework and class work in the classes of the families that sign in, and a repository for all grades. */
export default function homework(sample: Sample) {
  for (const one of sampleClasses(sample)) {
    for (const [index, task] of tasks.entries()) {
      const item = sample.add(HomeWorks, {
        _id: `${one.of._id}-homework-${index}`,
        ...contentOf(one.of, task),
        ...assigned(sample, one, task.days),
        closed: false,
      })
      // Without days, assigned has set show to false and no dates, so there is nothing that
      // anybody could have answered.
      if (!task.days) continue
      // What is still open waits for those who sign in.
      const isOver = task.days[1] < 0
      // Once a task is over, all known students have answered, and sample.some is asked for nine
      // tenths of the others; before that, for four tenths of the others alone. With 16 others the
      // numbers passed are 14.4 and 6.4.
      const students = [
        ...(isOver ? one.known : []),
        ...sample.some(one.others, one.others.length * (isOver ? 0.9 : 0.4)),
      ]
      for (const student of students) answer(sample, one, item, task.days, student)
    }
    for (const [index, work] of works.entries()) classwork(sample, one, `${one.of._id}-work-${index}`, work)
  }

  // Goes by grade and not by sampleClasses, so grades whose families can't sign in get a
  // repository too.
  for (const aClass of oneOfEachGrade(sample))
    for (const [index, task] of tasks.entries()) {
      // The authors alternate: the teacher keeps tasks 0, 2, 4 and 6, the principal 1, 3 and 5.
      // The copies are at least 30 days old; a chance of 0.5 gives -30 - 75, so 105 days ago.
      const author = sample.as(index % 2 ? 'principal' : 'teacher')
      sample.add(RepositoryHomeWorks, {
        _id: `${aClass._id}-kept-homework-${index}`,
        ...contentOf(aClass, task),
        ...authored(author, sample.at(-30 - Math.floor(sample.chance() * 150))),
        sourceId: `${aClass._id}-homework-${index}`,
        keptBy: author.asker.userId!,
      })
    }
}

/**
 * Ordered from best to worst, since answer picks by the number of slips; there has to be an entry
 * for 0, 1 and 2.
 */
const remarks = [
  'Neat and complete. Well done!',
  'Good. Show every step next time.',
  'Nearly there: check the last part.',
]

/**
 * Adds one student's answer, written on the evening of the day the task was given. If the due day
 * has passed, the teacher's evaluation follows one day after it: due -3 is evaluated on -2.
 * Otherwise the teacher's fields are left out altogether.
 */
function answer(sample: Sample, { teacher }: SampleClass, item: HomeWork, [given, due]: Days, student: RollLine) {
  const { user, employee } = writerOf(teacher)
  const { _id: studentId = '', studentName = '' } = student
  // One number drives both remark and mark, so they agree. Two slips out of 10 credits give '8'
  // and "Nearly there"; without credits the mark is 'B'. The mark is stored as text in both cases.
  const slips = sample.pick([0, 1, 2])
  sample.add(HomeWorkAnswers, {
    _id: `${item._id}-${studentId}`,
    schoolID: item.schoolID,
    classId: item.classId,
    parentId: item._id,
    studentId,
    studentName,
    ansDesc: item.ansDesc!.replace('Anu', studentName.split(' ')[0]!),
    attachURLMulti: sample.chance() < 0.3 ? [sampleFile('Painting.jpg', 'otherLoad')] : undefined,
    createdDt: sample.at(given, '18:30'),
    creationId: studentId,
    creationBy: studentName,
    creationUId: `user-${studentId}`,
    ...(due < 0 && {
      tcomment: `<p>${remarks[slips]}</p>`,
      tmark: item.maxCredits ? String(item.maxCredits - slips) : ['A', 'B+', 'B'][slips],
      tId: employee!.id,
      tBy: employee!.name,
      tUId: user._id,
      tDt: sample.at(due + 1),
    }),
  })
}

/**
 * Unlike a Task, class work needs its days. A summary stands for work that has been wrapped up: it
 * brings in the responses of known students, and ratings.
 */
interface Work extends Pick<Classwork, 'workType' | 'status'> {
  about: Task['about']
  days: Days
  text: string
  picture?: string
  responses?: string[]
  summary?: string
}

/**
 * Covers the three statuses closed, active and draft. The position in this list goes into the ids,
 * as with tasks.
 */
const works: Work[] = [
  {
    about: ['SCI', 'Plants', 'Why do we plant trees?'],
    workType: 'EvalY',
    status: closed,
    days: [-15, -9],
    picture: 'Tree planting.jpg',
    text: 'Ask somebody older what a tree near your home has given them. Tell us in three sentences.',
    responses: [
      'Our neem tree gives shade, and grandmother makes medicine of its leaves.',
      'Birds nest in our mango tree.',
    ],
    summary: 'Shade, fruit, medicine and a home for birds: you found them all. Trees also hold the soil when it rains.',
  },
  {
    about: ['SOC', 'Maps', 'Reading a map'],
    workType: 'EvalN',
    status: active,
    days: [-3, 3],
    picture: 'Hill Top.jpg',
    text: 'Before our lesson, find north at your home. What lies to the east of it, and what to the south?',
    responses: ['The market is to the east and the lake to the south.', 'East is the temple, south the railway.'],
  },
  {
    about: ['ENG', 'Stories', 'The clever crow'],
    workType: 'Read',
    status: active,
    days: [-1, 5],
    text: 'Read the story in your reader aloud to somebody at home. We will act it out in class.',
  },
  {
    about: ['MAT', 'Shapes', 'Folding a square'],
    workType: 'EvalY',
    status: draft,
    days: [-1, 10],
    text: 'Fold a paper square so that both halves match. In how many ways can it be done?',
  },
]

/**
 * The fields named here come after the two spreads, so the `_id` and status told win over what
 * begun may set. The posts need the stored work and are added after it.
 */
function classwork(sample: Sample, { of, teacher, known, others }: SampleClass, _id: string, told: Work) {
  const { about, days, text, picture, responses, summary, workType, status } = told
  const work = sample.add(ClassworkItems, {
    ...begun(teacher, of, sample.at(days[0])),
    ...topicIn(of, about[0], about[1]),
    _id,
    workType,
    status,
    workTitle: about[2],
    workDesc: `<p>${text}</p>`,
    workSummDesc: summary && `<p>${summary}</p>`,
    imageLink: picture && sampleFile(picture, 'otherLoad').src,
    submissionDate: sample.at(days[1], '17:00'),
  })
  // The id holds the kind of post and the student, which leaves room for one comment and one
  // response from each student on a piece of work.
  const post = (is: 'comment' | 'response', { _id: studentID, studentName }: RollLine, said: string, rating?: number) =>
    sample.add(ClassworkItems, {
      ...postOn(work, is, `<p>${said}</p>`),
      studentID,
      studentName,
      rating,
      _id: `${_id}-${is}-${studentID}`,
      creationBy: studentName,
      creationDate: sample.at(days[0], '18:00'),
    })
  // Only active work gets the question, and only if the class has a student whose family doesn't
  // sign in.
  if (status === active && others[0]) post('comment', others[0], 'May we work on this in pairs?')
  if (!responses) return
  // Known students respond only to work with a summary; in open work their place is left free for
  // those who sign in. At most six others respond, so 5-A with 16 of them still gets six. Ratings
  // from 3 to 5 come with the summary too.
  for (const student of [...(summary ? known : []), ...others.slice(0, 6)])
    post('response', student, sample.pick(responses), summary ? sample.pick([3, 4, 5]) : undefined)
}
