/*
 * Lets one account answer a campaign on behalf of a chosen target, either by acknowledging a memo
 * or by going through a survey. What is typed is held apart from what is recorded: Survey keeps
 * the typed answers for all questions, while the Campaign cache holds the record. Memo and Answer
 * both send through useItem, which also decides whether an item is still open. After a successful
 * send the parent is told, so that it can ask again who has responded.
 */
import { useEffect, useRef } from 'preact/hooks'
import { type CampaignMain, type CampaignTarget, hasAnswered, whyShut } from '../../../contract/wellbeing/campaign.ts'
import { type CampaignQuestion, isAnswerTo } from '../../../contract/wellbeing/question.ts'
import { Campaign } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { type Typed, useTyped } from '../../core/work/typed.ts'
import { Button } from '../../kit/Button.tsx'
import { forCopying } from '../../kit/form/saving.ts'
import { Html } from '../../kit/Html.tsx'
import { blankAnswer, QuestionpOneDisp } from './QuestionpOneDisp.tsx'
import { Walk } from './Walk.tsx'

interface Props {
  campaign: CampaignMain
  as: CampaignTarget
  /**
   * Runs after the server has accepted an answer, and not when the call fails.
   */
  onRecorded: () => void
}

const advice =
  "When you are presented with a question, you are given choices. Please select your choice and click on 'Record my Input' to register your choice, you will get a success message. Click on 'Next' to go to next question or click on 'Prev' to go to previous question."

/** A memo to acknowledge or questions to answer, as one of those for whom the account answers. */
export function Answering({ onClose, ...props }: Props & { onClose: () => void }) {
  const { campaign, as } = props
  const section = useRef<HTMLElement>(null)
  // It may begin below the screen, and the button that led here may be gone.
  useEffect(() => section.current?.focus(), [])
  return (
    <section ref={section} tabIndex={-1} class="grid grid-cols-1 gap-3 border-base-300 border-t pt-3 outline-none">
      <p>
        {whyShut(campaign) ? 'Opened' : 'You are responding'} as <b>{as.name}</b>
      </p>
      {campaign.campaignType === 'memo' ? <Memo {...props} /> : <Survey {...props} onClose={onClose} />}
    </section>
  )
}

/** What this account has recorded of a campaign, for one of those for whom it answers. */
export const recordOf = ({ campaign, as }: Pick<Props, 'campaign' | 'as'>) =>
  Campaign.findOne({ doctype: 'Answer', parentId: campaign._id, aid: account.value ?? '', id: as._id })

function Survey({ onClose, ...props }: Props & { onClose: () => void }) {
  const { campaign, as } = props
  const record = recordOf(props)
  // The key holds campaign and target, so answers typed for two children of one parent don't mix.
  const answers = useTyped(['answers', campaign._id, as._id], id => {
    const question = Campaign.findOne({ doctype: 'Question', _id: id })
    // A recorded answer wins. Without one, a slider question starts at its last tick and other
    // questions at an empty text, so an untouched slider has the same value as its blank answer.
    return record?.qlist.find(each => each.id === id)?.ans || (question ? blankAnswer(question) : '')
  })
  // Once the campaign is shut nothing counts as unsent, since it could not be sent any more.
  const isUnsent = (id: string) => !whyShut(campaign) && answers.isUnsent(id)
  // Thanks are for what the school has.
  function atEnd() {
    // This check comes first: somebody with one recorded and one merely typed answer must be
    // reminded, not thanked.
    if (campaign.surveyQ?.some(({ id }) => isUnsent(id))) return `You are at the end. ${unrecorded}`
    // Either source is enough: the target's own mark, which can stem from another account, or an
    // answer in this account's record.
    const hasAny = as.done || (!!record && campaign.surveyQ?.some(({ id }) => hasAnswered(record, id)))
    return hasAny ? 'You are at the end. Thank you for the response.' : 'You are at the end. No answer is recorded yet.'
  }
  return (
    <Walk
      of={campaign}
      advice={advice}
      first={whyShut(campaign) ? 1 : 0}
      atEnd={atEnd}
      isUnsent={isUnsent}
      onClose={onClose}
    >
      {question => <Answer {...props} question={question} answers={answers} />}
    </Walk>
  )
}

const unrecorded = 'What you entered is not recorded yet. Click on “Record my input” for that.'

/** What this account has recorded under an id, and the way to record it. */
function useItem(props: Props, id: string) {
  const { campaign, as, onRecorded } = props
  const record = recordOf(props)
  const isAnswered = !!record && hasAnswered(record, id)
  // Who has responded from this account may still add what was skipped.
  const isByAnother = !!as.done && !record?.qlist.some(each => hasAnswered(record, each.id))
  // Each send carries a single item in qlist. A memo calls it without an answer, so only the id
  // tells what was acknowledged.
  const send = useTask(
    async (ans?: string) => {
      const keys = { id: as._id, type: as.type, name: as.name }
      await call('updAnsNew', { masterId: campaign._id, keys, qlist: [{ id, ans }] }, new Date())
      onRecorded()
    },
    { done: ['Success', 'Answer Recorded..'], failed: 'error recording ' },
  )
  // With ansOnce set, an answered item closes while the skipped ones beside it stay open. Without
  // ansOnce an item can be sent again until the campaign is shut.
  const isOpen = !whyShut(campaign) && !(campaign.ansOnce && isAnswered)
  // The other account is named first, because this account's record would otherwise make the item
  // look unanswered.
  const standing = isByAnother ? 'Answered from another account' : isAnswered ? 'Answered' : 'Not answered'
  return { standing, isOpen, send }
}

const Standing = ({ children }: { children: string }) => (
  <p class="text-base-content/70 text-sm italic" role="status">
    {children}
  </p>
)

function Memo(props: Props) {
  // A memo has no questions, so its acknowledgement is recorded under the campaign's own id.
  const { standing, isOpen, send } = useItem(props, props.campaign._id)
  return (
    <div class="card-box grid grid-cols-1 gap-3">
      <Html of={props.campaign.inviteMailBody} />
      {isOpen && (
        <Button busy={send.busy} onClick={() => send()}>
          Acknowledge I have Read
        </Button>
      )}
      <Standing>{standing}</Standing>
    </div>
  )
}

function Answer({ question, answers, ...props }: Props & { question: CampaignQuestion; answers: Typed }) {
  const id = question._id
  const { standing, isOpen, send } = useItem(props, id)

  // This outer task covers the check and the sending, and the button shows it as busy for both.
  const record = useTask(async () => {
    const answer = answers.shown(id)
    // The typed answer is marked as sent only when send gives a truthy result. After a failure it
    // stays unsent, and both the remark below and the reminder in the walk remain.
    if (!isAnswerTo(question, answer)) toast.error('You need to select', 'Error!')
    else if (await send(answer)) answers.sent({ [id]: answer })
  })
  // An open item with unsent input gives “Not answered. What you entered is not recorded yet.”
  // Otherwise the reason for being shut follows the standing, if there is one.
  const remark = isOpen && answers.isUnsent(id) ? 'What you entered is not recorded yet.' : whyShut(props.campaign)
  // A closed question shows what is stored, not what was typed. Free text that never got recorded
  // would then vanish from sight, so it is printed below for copying.
  return (
    <>
      <QuestionpOneDisp
        of={question}
        value={isOpen ? answers.shown(id) : answers.stored(id)}
        disabled={!isOpen}
        onValue={value => answers.enter(id, value)}
      />
      {isOpen && (
        <Button busy={record.busy} onClick={record}>
          Record my input
        </Button>
      )}
      <Standing>{remark ? `${standing}. ${remark}` : standing}</Standing>
      {!isOpen && question.answerType === '3' && answers.isUnsent(id) && (
        <>
          <p class="text-sm">{forCopying}</p>
          <p class="rounded-field bg-warning/15 p-3">{answers.shown(id)}</p>
        </>
      )}
    </>
  )
}
