/*
 * Opens one campaign for somebody whom it asks, and lets them choose as whom to respond. The
 * campaign comes by subscription, and the server then says which identities the account may answer
 * for. Choosing one brings up Answering, and each recorded answer makes the identities be asked
 * for again, which renews their notes and done marks.
 */
import { useSignal } from '@preact/signals'
import { Megaphone } from 'lucide-preact'
import { type CampaignMain, type CampaignTarget, whyShut } from '../../../contract/wellbeing/campaign.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Campaign } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Button } from '../../kit/Button.tsx'
import { Details } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { Page } from '../../kit/Page.tsx'
import { Missing, NoData, Shown } from '../../kit/states.tsx'
import { Answering, recordOf } from './Answering.tsx'

const byMistake = 'You probably have come here by mistake'

/** A campaign as those see it whom it asks. */
export default function Campaignlaunch() {
  const delivered = useSubscription('camponeu', state.record)
  // Nothing is looked up before the subscription is ready, so until then Missing is shown with the
  // subscription's state.
  const campaign = delivered.ready ? Campaign.findOne({ doctype: 'Main', _id: state.record }) : undefined
  return (
    <Page title="Respond to Campaigns, Surveys, memo" icon={Megaphone}>
      {campaign ? <Responding key={campaign._id} to={campaign} /> : <Missing of={delivered}>{byMistake}</Missing>}
    </Page>
  )
}

function Responding({ to: campaign }: { to: CampaignMain }) {
  const identities = useAnswer('chkIfAns', campaign._id)
  // Only the id is kept. The identity is looked up in the latest answer on each render, so its
  // done mark is current after something was recorded.
  const chosenId = useSignal<string | undefined>(undefined)
  const choose = (id?: string) => () => {
    chosenId.value = id
  }
  // Undefined before a choice, and also when a renewed list no longer has the id; the choice is
  // then offered again.
  const chosen = identities.value?.idlist.find(each => each._id === chosenId.value)
  const shut = whyShut(campaign)
  // A survey with questions takes the place of the summary and the buttons once somebody is
  // chosen. A campaign without questions keeps them, and Answering appears underneath. Its key
  // gives every identity a fresh start.
  return (
    <>
      {!(chosen && campaign.surveyQ?.length) && (
        <>
          {shut && (
            <p class="alert alert-info alert-soft" role="status">
              {shut}
            </p>
          )}
          <Summary of={campaign} />
          <Shown of={identities}>
            {({ chk, idlist }) =>
              chk ? (
                idlist.map(identity => (
                  <div key={identity._id} class="grid gap-1.5">
                    <Button
                      look={identity.done || chosen || shut ? 'soft' : 'primary'}
                      class="h-auto min-h-11"
                      onClick={choose(identity._id)}
                    >
                      {shut ? 'Open' : 'Respond'} as {identity.name}
                    </Button>
                    <p class="text-base-content/70 text-sm italic">{noteFor(identity, campaign)}</p>
                  </div>
                ))
              ) : (
                <NoData>{byMistake}</NoData>
              )
            }
          </Shown>
        </>
      )}
      {chosen && (
        <Answering key={chosen._id} campaign={campaign} as={chosen} onRecorded={identities.again} onClose={choose()} />
      )}
    </>
  )
}

/**
 * The false entry for a memo leaves out the date for responding.
 */
const Summary = ({ of }: { of: CampaignMain }) => (
  <div class="card-box grid grid-cols-1 gap-3">
    <Details
      sparse
      of={[
        ['Description:', of.campaignDesc],
        ['Dated:', ldate(of.stDate)],
        ['Status:', of.status],
        of.campaignType !== 'memo' && ['Response by:', ldate(of.enDate)],
      ]}
    />
    <Html of={of.inviteMailBody} />
    <Html of={of.firstMailBody} />
  </div>
)

/**
 * Words the note under an identity's button. While the campaign is open, done must be backed by
 * this account's own record: if one parent has answered, the other is still invited to respond.
 * Once it is shut, the target's mark alone decides.
 */
function noteFor(target: CampaignTarget, campaign: CampaignMain) {
  const isOpen = !whyShut(campaign)
  // Both parents answer, each for themselves.
  const done = target.done && (!isOpen || !!recordOf({ campaign, as: target }))
  const { doneDt } = target
  const respond = 'You can respond by clicking on the button.'
  // From here on the unanswered cases leave first, so the lines below can rely on an answer.
  if (!done && !isOpen) return 'You have not answered'
  if (!done) return campaign.ansOnce ? `Each question is allowed to be answered once. ${respond}` : respond

  // The date is added only if there is one; otherwise the sentence ends after “answered”.
  const answered = `Note:You have already answered${doneDt ? ` on ${ldate(doneDt)}` : ''}.`
  const check = 'You can check your response by clicking on the button.'
  if (!isOpen) return `${answered} ${check}`
  // Being shut was dealt with before this, so ansOnce is the only thing left that can forbid
  // another answer.
  if (campaign.ansOnce) return `${answered} You are not allowed to answer again. ${check}`
  return `${answered} You may answer again if you want to correct your answer.`
}
