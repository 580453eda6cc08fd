/*
 * Defines the questions of the feedback questionnaires and the record schema in which one set of
 * answers is kept. Small factories fix the choices of a rating scale, so that a question is
 * declared with its wording alone. The order in which the questions are declared carries meaning:
 * a block is cut from the list of their names by position, not by any mark on the questions
 * themselves. The same object is spread into the schema, so a question added there becomes a field
 * of the answers and of their type at once.
 */
import { choice, hidden, lines, type RecordOf, record, required, text } from '../fields.ts'

/**
 * Takes the choices first and the question later. Questions made by one scale share the same array
 * of choices, so a changed label changes in all of them.
 */
const scale =
  (...choices: string[]) =>
  (question: string) =>
    choice(question, choices)

/**
 * Six steps without a neutral middle: three disagree, three agree.
 */
const agreement = scale(
  'Strongly Disagree',
  'Disagree',
  'Somewhat Disagree',
  'Somewhat Agree',
  'Agree',
  'Strongly Agree',
)
/**
 * Differs from the scale for frequency only in its second choice, which names the year itself.
 */
const meetings = scale('Almost never', 'Once or twice per year', 'Every few months', 'Monthly', 'Weekly or more')
const confidence = scale('Not confident at all', 'Somewhat confident', 'Extremely confident')
const effort = scale('Almost no effort', 'Some effort')
const frequency = scale('Almost never', 'Once or twice', 'Every few months', 'Monthly', 'Weekly or more')
const habit = scale('Not at all', 'Sometimes', 'Usually', 'Always')
/**
 * A function, so that each block gets a field of its own from a fresh call.
 */
const changes = () => lines('What changes would you like to recommend?', 5)

/** In blocks of five rated questions and an open one. Stored answers rely on the numbers. */
const questions = {
  question1: agreement('Lessons are explained clearly, in more than one way and with examples.'),
  question2: agreement('Class work and homework help learning.'),
  question3: agreement('The amount of graded work is right for a fair evaluation.'),
  question4: agreement('Grading is fair and consistent.'),
  question5: agreement('There is a variety of activities in class.'),
  openFeedback1: changes(),

  question6: meetings('How often do you meet your child’s teachers in person?'),
  question7: confidence('How confident are you that you can help your child build friendships?'),
  question8: effort('How much effort do you put into helping your child do things alone?'),
  question9: frequency('In the past year, how often have you discussed the school with other parents?'),
  question10: frequency('How often do you help your child take part in educational activities outside the home?'),
  openFeedback3: changes(),

  question11: habit('The misbehaviour of my classmates slows down my learning.'),
  question12: habit('I know what I am to do and to learn in class.'),
  question13: habit('I can choose how to do the activities in class.'),
  question14: habit('My classmates stay busy with their work.'),
  question15: habit('I am bullied by classmates.'),
  openFeedback6: changes(),

  question21: habit('My teacher cares about me.'),
  question22: habit('My teacher encourages me to do my best.'),
  question23: habit('My teacher helps me when I have a question.'),
  question24: habit('My teacher’s rules are fair.'),
  question25: habit('My teacher is organised and prepared, and keeps discipline.'),
  openFeedback5: changes(),

  question26: agreement('My child enjoys school.'),
  question27: agreement('My child makes good progress thanks to good teaching.'),
  question28: agreement('My child is safe and cared for at school.'),
  question29: agreement('My child regularly gets homework that is worth doing.'),
  question30: agreement('My child is mature and responsible.'),
  openFeedback4: changes(),

  question31: agreement('The school challenges me and asks me to work steadily.'),
  question32: agreement('I feel free to ask questions and to take part.'),
  question33: agreement('I get encouragement and constructive criticism.'),
  question34: agreement('Teachers are available to me outside class.'),
  question35: agreement('Teachers are enthusiastic about what they teach.'),
  openFeedback7: changes(),

  question36: agreement('The teachers keep a professional relation with parents.'),
  question37: agreement('My child gets extra help when it is needed.'),
  question38: agreement('The teachers advise me on how to help my child.'),
  question39: agreement('It is easy to contact the teacher.'),
  question40: agreement('I hear of my child’s achievements and problems in good time.'),
  openFeedback8: changes(),

  question41: agreement('I take a constructive part in class activities.'),
  question42: agreement('I am reaching the learning outcomes.'),
  question43: agreement('I am satisfied with the teaching and the resources.'),
  question44: agreement('My teacher helps me, inside and outside school.'),
  question45: agreement('I am helped to analyse and to think critically.'),
  openFeedback9: changes(),
}

/**
 * Covers the open questions too. As blockFrom accepts only these names, its indexOf finds the
 * name; with -1 the slice would silently give just the last question.
 */
export type Question = keyof typeof questions
/**
 * String keys such as these keep the order in which they are declared, and blockFrom relies on
 * that: it takes six names from the given one on. From question21 that is question21 to question25
 * and openFeedback5. From question2 it would run over into the next block and end with question6,
 * so callers must pass the first of a block. A question inserted into a block pushes its open
 * question out of the six.
 */
const names = Object.keys(questions) as Question[]

/** The questions of the block that begins with this one. */
export const blockFrom = (first: Question) => names.slice(names.indexOf(first)).slice(0, 6)

/**
 * All blocks stand side by side in one flat record, whichever of them a questionnaire shows. Only
 * feedbackRef and form are wrapped in required here. The questions are spread in last, so one
 * named like a field above would replace it.
 */
export const FeedbackQuestionSchema = record({
  schoolID: text('schoolID', hidden),
  type: text('', hidden),
  /** The campaign, and the name of the questionnaire. */
  feedbackRef: required(text('', hidden)),
  form: required(text('', hidden)),
  /** For whom it counts, by the number in the school. */
  studentId: text('Select Student', { input: 'select' }),
  ...questions,
})
export type Answers = RecordOf<typeof FeedbackQuestionSchema>
