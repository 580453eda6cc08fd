/*
 * Shows the cached campaigns newest first, one card each, with a link to the page of that
 * campaign. The subscription asks for the records and the cards are filled from the `Campaign`
 * cache, so `listed` only tells the list how that request stands.
 */
import { Megaphone, TriangleAlert } from 'lucide-preact'
import { type CampaignMain, hasEnded } from '../../../contract/wellbeing/campaign.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { ldate } from '../../core/school/helpers.ts'
import { Campaign } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Badge } from '../../kit/Badge.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { Page } from '../../kit/Page.tsx'
import { AddCampaign } from './CampaignForms.tsx'

/**
 * Looked up by `status` for the dot on each card, so a new status needs an entry here or its dot
 * gets no colour.
 */
const colours = { preparation: '#f78ea0', progress: '#e6e669', complete: 'orange', abandon: '#93ea93' }

/** The school's memos, consents and surveys. */
export default function Camplist() {
  const listed = useSubscription('camplist')
  return (
    <Page title="Campaign List" icon={Megaphone} actions={<AddCampaign />} wide>
      <Cards
        of={Campaign.find({ doctype: 'Main' }, { sort: { creationDate: -1 } })}
        asked={listed}
        empty="No Current Campaigns"
      >
        {campaign => <Entry of={campaign} />}
      </Cards>
    </Page>
  )
}

/**
 * The badge needs both conditions: a campaign still in `progress` for which `hasEnded` holds. In
 * any other status the expression is false and no badge is drawn.
 */
const Entry = ({ of }: { of: CampaignMain }) => (
  <RecordCard
    title={of.campaignDesc}
    status={
      of.status === 'progress' &&
      hasEnded(of) && (
        <Badge tone="bad">
          <TriangleAlert size={14} /> Problem
        </Badge>
      )
    }
    actions={
      <a
        class="btn btn-ghost text-primary"
        href={linkTo('/campaignone/:id', of._id)}
        aria-label={`Goto ${of.campaignDesc}`}
      >
        Goto
      </a>
    }
  >
    <p class="flex items-center gap-1.5">
      Status: {of.status} <Dot colour={colours[of.status]} name={of.status} />
    </p>
    <p>Type: {of.campaignType}</p>
    <p class="text-base-content/70">
      Created on {ldate(of.creationDate)} by {of.creationBy}
    </p>
  </RecordCard>
)
