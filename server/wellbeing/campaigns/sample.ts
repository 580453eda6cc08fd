/*
 * Fills the sample school with campaigns at different stages, along with made-up responses. Each
 * plan passes through `prepared`, which adds the questions and the campaign; unless it is still in
 * preparation, `answer` then lets targets respond. The ids of the questions are built in both
 * functions and have to agree. Answers, days and gaps are drawn through the sample's own `chance`,
 * `pick` and `some`.
 */
import { optionsOf } from '../../../contract/choices.ts'
import type { CampaignForm, CampaignMain } from '../../../contract/wellbeing/campaign.ts'
import { CampaignQuestions, Campaigns } from '../../../contract/wellbeing/kinds.ts'
import { type QuestionForm, ticksOf } from '../../../contract/wellbeing/question.ts'
import { created, modified } from '../../core/rights/writer.ts'
import type { Sample } from '../../sample/sample.ts'
import { keepAnswer } from './answering.ts'
import { accountsOf, targetsOf } from './audience.ts'

/**
 * The omitted fields are filled in by `prepared`, so a question can be written down without
 * knowing its campaign.
 */
type Question = Omit<QuestionForm, 'schoolId' | 'parentId' | 'sequence'>

interface Plan extends Pick<CampaignForm, 'campaignDesc' | 'campaignType' | 'target'> {
  /**
   * The status in the end. A `complete` campaign is nevertheless stored as `progress` first.
   */
  status: CampaignMain['status']
  /**
   * Becomes the cover note, `inviteMailBody`, wrapped in a paragraph.
   */
  note: string
  /** The first and the last day, from today. */
  days: [number, number]
  /**
   * Names such as `5-A`, which `prepared` turns into ids with the school and the year. Staff are
   * asked without classes.
   */
  classes?: string[]
  /**
   * Missing for a memo, which is acknowledged rather than answered.
   */
  questions?: Question[]
}

const consent = (question: string): Question[] => [
  { questionCode: 'AGREE', question, answerType: '1', option1: 'I agree', option2: 'I do not agree' },
]

/**
 * Between them these use the answer types from 1 to 6, so each branch of `likely` and of the
 * report's summary has something to show. The slider labels are one text, parted by commas.
 */
const survey: Question[] = [
  {
    questionCode: 'GLAD',
    question: 'Does your child like going to school?',
    answerType: '1',
    option1: 'Yes',
    option2: 'No',
  },
  {
    questionCode: 'HOME',
    question: 'How long does homework take on a usual day?',
    answerType: '2',
    numberOfOpt: '3',
    option1: 'Less than half an hour',
    option2: 'About an hour',
    option3: 'Longer',
  },
  {
    questionCode: 'CLUBS',
    question: 'Which clubs would your child join?',
    answerType: '4',
    numberOfOpt: '4',
    option1: 'Robotics',
    option2: 'Drama',
    option3: 'Gardening',
    option4: 'Swimming',
  },
  {
    questionCode: 'NEWS',
    question: 'How well do we keep you informed?',
    answerType: '5',
    sliderLabel: 'Very well,Well,Fairly,Poorly,Not at all,NA',
  },
  {
    questionCode: 'TELL',
    question: 'How likely are you to recommend the school?',
    answerType: '6',
    sliderLabel: '10,9,8,7,6,5,4,3,2,1,NA',
  },
  { questionCode: 'WISH', question: 'What should we do better?', answerType: '3' },
]

/**
 * Drawn from afresh for each respondent, so the same wish can turn up several times in the report.
 */
const wishes = ['More time for sport.', 'Lighter school bags, please.', 'Tell us of tests a week ahead.', '', '', '']

/**
 * The keys end up in the ids, as in `GRN-campaign-trip`. `eyes` has its last day two days ago and
 * still is in `progress`: a campaign that has run out but hasn't been closed. `clubs` begins in
 * two days and shows a draft.
 */
const plans: Record<string, Plan> = {
  trip: {
    campaignDesc: 'Trip to the observatory',
    campaignType: 'consent',
    target: 'parent',
    status: 'progress',
    note: 'We leave by school bus at 4 pm and are back by 9 pm. Two teachers go with each class.',
    days: [-3, 11],
    classes: ['5-A', '2-A'],
    questions: consent('My child may take part in the trip.'),
  },
  term: {
    campaignDesc: 'Looking back at the term',
    campaignType: 'survey',
    target: 'parent',
    status: 'progress',
    note: 'Six short questions. Your answers help us to plan the next term.',
    days: [-6, 8],
    classes: ['5-A', '2-A', '8-A'],
    questions: survey,
  },
  rules: {
    campaignDesc: 'Rules of the laboratory',
    campaignType: 'memo',
    target: 'student',
    status: 'progress',
    note: 'Wear your coat and goggles, taste nothing, and tell the teacher at once when something spills.',
    days: [-3, 11],
    classes: ['5-A', '2-A'],
  },
  safety: {
    campaignDesc: 'Fire drill on Monday',
    campaignType: 'memo',
    target: 'staff',
    status: 'progress',
    note: 'When the bell rings three times, lead your class to the playing field and count it there.',
    days: [-3, 11],
  },
  eyes: {
    campaignDesc: 'Eye test at school',
    campaignType: 'consent',
    target: 'parent',
    status: 'progress',
    note: 'An optician visits the school. The test takes ten minutes and costs nothing.',
    days: [-20, -2],
    classes: ['8-A'],
    questions: consent('My child may be tested.'),
  },
  photos: {
    campaignDesc: 'Photos in the newsletter',
    campaignType: 'consent',
    target: 'parent',
    status: 'complete',
    note: 'The newsletter shows pictures of lessons and festivals, without the names of the children.',
    days: [-60, -45],
    classes: ['5-A', '2-A'],
    questions: consent('Pictures of my child may be printed.'),
  },
  clubs: {
    campaignDesc: 'Clubs of the next term',
    campaignType: 'survey',
    target: 'parent',
    status: 'preparation',
    note: 'We open the clubs that most children wish for.',
    days: [2, 16],
    classes: ['5-A', '8-A'],
    questions: survey.filter(each => ['CLUBS', 'WISH'].includes(each.questionCode)),
  },
}

/**
 * A plan that ends as `complete` is stored as running, since who has responded is read from the
 * answers only while a campaign is in progress. `answer` gets the unchanged plan and so still
 * knows how it is to end.
 */
export function sampleCampaigns(sample: Sample) {
  for (const [code, plan] of Object.entries(plans)) {
    const _id = `GRN-campaign-${code}`
    if (plan.status === 'preparation') prepared(sample, _id, plan)
    else answer(sample, prepared(sample, _id, { ...plan, status: 'progress' }), plan)
  }
}

function prepared({ add, as, at, year }: Sample, _id: string, plan: Plan) {
  // What is taken out here has no field of that name in the record; `said` keeps the description,
  // type, target and status.
  const { note, days, classes = [], questions = [], ...said } = plan
  // Two days before the first day, but at the latest two days ago: a first day of -3 gives -5, and
  // one of 2 gives -2 instead of 0.
  const begun = at(Math.min(days[0], 0) - 2)
  const common = { schoolId: 'GRN', ...created(as('principal'), begun), ...modified(as('principal'), begun) }
  for (const [index, question] of questions.entries())
    add(CampaignQuestions, {
      ...question,
      ...common,
      _id: `${_id}-${question.questionCode}`,
      parentId: _id,
      question: `<p>${question.question}</p>`,
      sequence: index + 1,
    })
  // The end falls at six in the evening of the last day. `ansOnce` is set for consents and memos,
  // and not for surveys.
  return add(Campaigns, {
    ...said,
    ...common,
    _id,
    msgClass: classes.map(name => `GRN-${year}-${name}`),
    stDate: at(days[0]),
    enDate: at(days[1], '18:00'),
    ansOnce: plan.campaignType !== 'survey',
    inviteMailBody: `<p>${note}</p>`,
    firstMailBody: '<p>Please respond soon.</p>',
    reminderMailBody: '<p>There is still time to respond.</p>',
  })
}

/** Most have responded. What is still open is left for the sample sign-ins to try. */
function answer(sample: Sample, campaign: CampaignMain, { status, days, questions = [] }: Plan) {
  const { store, chance, at } = sample
  for (const target of targetsOf(store, campaign)) {
    // Where both parents have an account, only the first of them answers for the child.
    const [account] = accountsOf(store, target)
    // Targets with an account are left open in a running campaign and respond in one that ends as
    // `complete`. Those without one are passed over about 35 times in 100, so roughly 65 in 100
    // respond.
    if (account ? status === 'progress' : chance() < 0.35) continue
    // On the first day or one of the two after it. With a start at -3 that is -3, -2 or -1, so no
    // response lies in the future.
    const doneDt = at(days[0] + Math.floor(chance() * 3), '19:30')
    const items = questions.map(each => ({ id: `${campaign._id}-${each.questionCode}`, ans: likely(sample, each) }))
    // Targets without an account share `user-former` as the one who answered. A memo has no
    // questions, so the campaign's own id stands in for the item.
    keepAnswer(
      store,
      campaign,
      account ?? 'user-former',
      target._id,
      items.length ? items : [{ id: campaign._id }],
      doneDt,
    )
  }
  // Done last, because the list must be taken while `campaign` still counts as running; status and
  // list are then written in one update.
  if (status === 'complete')
    store.update(Campaigns, campaign._id, { set: { status, targetList: targetsOf(store, campaign) } })
}

function likely({ chance, pick, some }: Sample, question: Question) {
  const options = optionsOf(question).map(option => option.position)
  if (question.answerType === '3') return pick(wishes)
  // Several choices are stored as one text in sorted order, say `1,3`, which the report takes
  // apart again.
  if (question.answerType === '4') return some(options, 2).sort().join()
  // The product of two chances leans towards the first choices: with five to choose from, 0.5
  // twice gives 1.25 and so index 1, where a single 0.5 would give 2.
  const early = (count: number) => Math.floor(chance() * chance() * count)
  // A question without options finds nothing at index 0 and falls back to the index of a slider
  // label, counted from 0 as the report does.
  return options[early(options.length)] ?? String(early(ticksOf(question).length))
}
