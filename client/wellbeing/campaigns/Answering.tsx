import { useEffect, useRef } from 'preact/hooks'
import { type CampaignMain, type CampaignTarget, hasAnswered, whyShut } from '../../../contract/wellbeing/campaign.ts'
import { type CampaignQuestion, isAnswerTo } from '../../../contract/wellbeing/question.ts'
import { Campaign } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useKept } from '../../core/work/entry.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { Html } from '../../kit/Html.tsx'
import { blankAnswer, QuestionpOneDisp } from './QuestionpOneDisp.tsx'
import { Walk } from './Walk.tsx'

interface Props {
  campaign: CampaignMain
  as: CampaignTarget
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
        You are responding as <b>{as.name}</b>
      </p>
      {campaign.campaignType === 'memo' ? (
        <Memo {...props} />
      ) : (
        <Walk of={campaign} advice={advice} atEnd="You are at the end. Thank you for the response." onClose={onClose}>
          {question => <Answer {...props} question={question} />}
        </Walk>
      )}
    </section>
  )
}

/** What this account has recorded under an id, and the way to record it. */
function useItem({ campaign, as, onRecorded }: Props, id: string) {
  const record = Campaign.findOne({ doctype: 'Answer', parentId: campaign._id, aid: account.value ?? '', id: as._id })
  const item = record?.qlist.find(each => each.id === id)
  const isAnswered = !!record && hasAnswered(record, id)
  // Who has responded from this account may still add what was skipped.
  const isByAnother = !!as.done && !record?.qlist.some(each => hasAnswered(record, each.id))
  const send = useTask(
    async (ans?: string) => {
      const keys = { id: as._id, type: as.type, name: as.name }
      await call('updAnsNew', { masterId: campaign._id, keys, qlist: [{ id, ans }] }, new Date())
      onRecorded()
    },
    { done: ['Success', 'Answer Recorded..'], failed: 'error recording ' },
  )
  const isOpen = !whyShut(campaign) && !(campaign.ansOnce && (isAnswered || isByAnother))
  const standing = isByAnother ? 'Answered from another account' : isAnswered ? 'Answered' : 'Not answered'
  return { stored: item?.ans, standing, isOpen, send }
}

const Standing = ({ children }: { children: string }) => (
  <p class="text-base-content/70 text-sm italic" role="status">
    {children}
  </p>
)

function Memo(props: Props) {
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

function Answer({ question, ...props }: Props & { question: CampaignQuestion }) {
  const { stored, standing, isOpen, send } = useItem(props, question._id)
  const recorded = stored || blankAnswer(question)
  const entered = useKept(['answer', question._id, props.as._id], recorded)

  const record = useTask(async () => {
    if (!isAnswerTo(question, entered.value)) toast.error('You need to select', 'Error!')
    else if (await send(entered.value)) entered.clear()
  })
  const remark = isOpen && entered.unsaved ? 'What you entered is not recorded yet.' : whyShut(props.campaign)
  return (
    <>
      <QuestionpOneDisp
        of={question}
        value={isOpen ? entered.value : recorded}
        disabled={!isOpen}
        onValue={value => {
          entered.value = value
        }}
      />
      {isOpen && (
        <Button busy={record.busy} onClick={record}>
          Record my input
        </Button>
      )}
      <Standing>{remark ? `${standing}. ${remark}` : standing}</Standing>
    </>
  )
}
