import { checkRecord } from '../../contract/check.ts'
import { answerNames, type CheckIn, everybody, personAt, type Whom } from '../../contract/wellbeing/checkIn.ts'
import { type Feeling, StaffFeeling, StudentFeeling } from '../../contract/wellbeing/records.ts'

/** Somebody about whom the check-in asks. */
export interface Person {
  whom: Whom
  name: string
  /** The person answers, rather than a parent. */
  isSelf: boolean
  /** The school wants to know of colds and fevers, too. */
  health: boolean
}

export const peopleIn = (asked: CheckIn): Person[] =>
  everybody.flatMap(whom => {
    const { isAsked, name = '' } = personAt(whom, asked)
    const isSelf = whom === 'S' || (whom === '1' && asked.type1 === 'Student')
    const health = (whom === 'S' ? asked.staffCovidChk : asked.stdCovidChk) && asked.gdfFlgType === 'Pre'
    return isAsked ? [{ whom, name, isSelf, health }] : []
  })

export type Question = keyof Feeling

/** The questions for a person, which follow from the answers so far. */
export function questionsFor({ health }: Person, { mood, share, reason, unwell }: Feeling): Question[] {
  const tells = share === 'Yes'
  const asked: Record<Question, boolean> = {
    mood: true,
    share: !!mood,
    reason: tells && mood !== 'None',
    story: tells && (mood === 'None' || !!reason),
    help: ['Ok', 'Sad', 'Angry', 'Scared'].includes(mood ?? ''),
    unwell: health,
    temperature: health && unwell === 'Yes',
    symptoms: health && unwell === 'Yes',
  }
  return (Object.keys(asked) as Question[]).filter(question => asked[question])
}

/** Questions that speak of the person, in the words that fit who answers. */
export function textsFor({ name, isSelf }: Person, { mood }: Feeling) {
  const feeling = mood === 'None' ? 'None of the above' : mood
  return isSelf
    ? {
        mood: `How are you feeling ${name} ..`,
        share: `${name} - Do you want to share why ${feeling}`,
        unwell: 'Do you or any of your family members have cold or fever like symptoms or feeling unwell?',
      }
    : {
        mood: `How is ${name} feeling ..`,
        share: `Does ${name} wants to share why ${feeling}`,
        unwell: `Is ${name} or any family member have cold or fever like symptoms or feeling unwell?`,
      }
}

/** The answers to the questions on display, by the names under which they are sent; or what is wrong with them. */
export function answersOf(person: Person, feeling: Feeling) {
  const shown = questionsFor(person, feeling)
  const given = Object.fromEntries(shown.map(question => [question, feeling[question]]))
  const { value, problems } = checkRecord(person.whom === 'S' ? StaffFeeling : StudentFeeling, given)
  if (problems) return { problems }
  const names = answerNames(person.whom)
  return {
    answers: Object.fromEntries(
      Object.entries(value).map(([question, answer]) => [names[question as Question], answer]),
    ),
  }
}
