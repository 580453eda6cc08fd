/*
 * Fills the sample school with assessments in three states, over, open and undated, and with a
 * repository for each grade. Each paper is written once and turned into records by contentOf and
 * entriesOf, for classes and repository alike. For a dated paper the entries are added first, then
 * students sit it through the same recordAnswer and giveMarks that the server has, and the totals
 * are scored last.
 */
import { optionsOf } from '../../contract/choices.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { QuizEntries, Quizzes, RepositoryEntries, RepositoryQuizzes } from '../../contract/quizzes/kinds.ts'
import { isQuestion, openEnded, type Quiz, type QuizEntry } from '../../contract/quizzes/quiz.ts'
import { authored } from '../homework/content.ts'
import { assigned, type Days, oneOfEachGrade, sampleClasses, topicIn } from '../homework/sampleClasses.ts'
import type { Sample } from '../sample/sample.ts'
import { giveMarks, recordAnswer } from './answers.ts'
import { placedIn } from './quizzes.ts'
import { score } from './scores.ts'

/**
 * A paper leaves out the ids and the school, which entriesOf fills in for the assessment at hand.
 */
type Entry = Omit<QuizEntry, '_id' | 'schoolID' | 'parentId'>

const note = (text: string): Entry => ({ docType: 'Placeholder', question: `<p>${text}</p>` })

/**
 * Marks go by type: 3 for an open question, 2 for type 4 and 1 for the others. Options are
 * numbered from 1, so Root, the third label, becomes option3 and its key is "3".
 */
const asked = (answerType: Entry['answerType'], text: string, answer: string, ...options: string[]): Entry => ({
  docType: 'Question',
  question: `<p>${text}</p>`,
  answerType,
  answer,
  answerMarks: answerType === openEnded ? '3' : answerType === '4' ? '2' : '1',
  ...Object.fromEntries(options.map((label, index) => [`option${index + 1}`, label])),
})

/**
 * Days are counted from today: -12 to -8 is over, -2 to 5 is open. A paper without days is sat by
 * nobody.
 */
interface Paper {
  about: [subId: string, lesson: string, title: string]
  days?: Days
  entries: Entry[]
}

const papers: Paper[] = [
  {
    about: ['SCI', 'Plants', 'How plants live'],
    days: [-12, -8],
    entries: [
      note('Think of the plants in our school garden.'),
      { ...asked('1', 'Do plants need light?', '1'), answerDescription: '<p>Leaves make food from light.</p>' },
      asked('2', 'Which part takes in water?', '3', 'Leaf', 'Flower', 'Root', 'Fruit'),
      asked('4', 'Which of these are roots that we eat?', '1,3', 'Carrot', 'Tomato', 'Radish', 'Spinach'),
      asked(openEnded, 'Why do flowers have bright colours?', 'They attract insects, which carry the pollen.'),
    ],
  },
  {
    about: ['MAT', 'Fractions', 'Halves and quarters'],
    days: [-2, 5],
    entries: [
      asked('1', 'Is 2/4 the same as 1/2?', '1'),
      asked('2', 'What is a quarter of 20?', '2', '4', '5', '10', '15'),
      asked('4', 'Which are more than one half?', '2,4', '1/4', '3/4', '2/6', '5/8'),
      note('The last question has no options: answer in your own words.'),
      asked(
        openEnded,
        'How would you share 3 rotis among 4 children?',
        'Cut each into quarters and give three to each.',
      ),
    ],
  },
  {
    about: ['MAT', 'Shapes', 'Sides and corners'],
    entries: [
      asked('2', 'How many sides has a hexagon?', '3', '4', '5', '6', '8'),
      asked('1', 'Is every square a rectangle?', '1'),
    ],
  },
]

const contentOf = (aClass: Classyear, { about: [subId, lesson, shortDesc] }: Paper) => ({
  ...topicIn(aClass, subId, lesson),
  shortDesc,
  longDesc: '<p>Read each question with care. You can change your answers until the last day.</p>',
})

/**
 * The sequence is compared as text, so "01" to "09" keep the order written here. A tenth entry
 * would be "010" and come before "02".
 */
const entriesOf = (quiz: Parameters<typeof placedIn>[0], { entries }: Paper): QuizEntry[] =>
  entries.map((entry, index) => ({
    ...entry,
    ...placedIn(quiz),
    _id: `${quiz._id}-${index}`,
    sequence: `0${index + 1}`,
    createdDt: quiz.createdDt,
  }))

/** Assessments in the classes of the families that sign in: over, open and unfinished. And a repository for all grades. */
export default function quizzes(sample: Sample) {
  const { store, add } = sample
  for (const one of sampleClasses(sample))
    for (const [index, paper] of papers.entries()) {
      // The last day lies before today. With -8 it is over, and evaluated on day -7; with 5 it is
      // still open.
      const isOver = !!paper.days && paper.days[1] < 0
      const quiz = add(Quizzes, {
        _id: `${one.of._id}-quiz-${index}`,
        ...contentOf(one.of, paper),
        ...assigned(sample, one, paper.days),
        evaluatedDt: isOver ? sample.at(paper.days![1] + 1) : undefined,
      })
      // Placeholders are stored like the rest, but only questions are passed on to be answered.
      const questions = entriesOf(quiz, paper)
        .map(entry => add(QuizEntries, entry))
        .filter(isQuestion)
      if (!paper.days) continue
      // Everyone has sat a paper that is over. In an open one half of the others have, and the
      // known students are left out, so they still have it to do.
      const students = isOver ? [...one.known, ...one.others] : sample.some(one.others, one.others.length / 2)
      for (const { _id } of students) sit(sample, quiz, questions, _id!, sample.at(paper.days[0], '18:00'))
      // Comes after all have sat, so that the totals take in every answer and mark.
      score(store, quiz._id)
    }

  const author = sample.as('teacher')
  for (const aClass of oneOfEachGrade(sample))
    for (const [index, paper] of papers.entries()) {
      // Kept between 30 and 179 days ago: a chance of 0.5 gives 75 more days, so day -105. The
      // sourceId is built like the ids of the class assessments above.
      const kept = add(RepositoryQuizzes, {
        _id: `${aClass._id}-kept-quiz-${index}`,
        ...contentOf(aClass, paper),
        ...authored(author, sample.at(-30 - Math.floor(sample.chance() * 150))),
        docType: 'Assessment',
        sourceId: `${aClass._id}-quiz-${index}`,
        keptBy: author.asker.userId!,
      })
      for (const entry of entriesOf(kept, paper)) add(RepositoryEntries, entry)
    }
}

function sit({ store, chance, pick }: Sample, quiz: Quiz, questions: QuizEntry[], studentId: string, at: Date) {
  for (const question of questions) {
    const isOpen = question.answerType === openEnded
    // Three in four take the key. The rest pick one position at random, which can still be right:
    // with four options and one key, 0.75 + 0.25 / 4 is about 81 percent. For a key of two
    // positions a single one never matches.
    const guess = () => (chance() < 0.75 ? question.answer! : pick(optionsOf(question)).position)
    const ans = isOpen ? `<p>${question.answer}</p>` : guess()
    recordAnswer(store, quiz, { questionId: question._id, studentId, ans }, at)
    // Follows recordAnswer, since the mark belongs to an answer. About one in five open answers of
    // an evaluated paper stays without a mark, so there is something left to assess.
    if (isOpen && quiz.evaluatedDt && chance() < 0.8) giveMarks(store, quiz, question, studentId, pick([2, 3]))
  }
}
