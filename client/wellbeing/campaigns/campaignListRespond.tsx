/*
 * Lists the campaigns that are noted in the signed-in person's profile, each with a link to the
 * page where it is answered. The list comes with the session and not from the Campaign cache, so
 * nothing is subscribed to here. Its status texts steer the look of each entry.
 */
import { Megaphone } from 'lucide-preact'
import { linkTo } from '../../core/navigation/addresses.ts'
import { user } from '../../core/person/session.ts'
import { ldate } from '../../core/school/helpers.ts'
import { Badge, type Tone } from '../../kit/Badge.tsx'
import { Page } from '../../kit/Page.tsx'
import { NoData } from '../../kit/states.tsx'

/**
 * Any other status finds no tone here, and its badge gets undefined.
 */
const tones: Record<string, Tone> = { 'In Progress': 'waiting', Completed: 'good' }

/** The campaigns that ask the signed-in person, or have. */
export default function CampaignListRespond() {
  // A missing user, profile or list counts as having no campaigns.
  const campaigns = user.value?.profile?.camp?.clist ?? []
  // The reminder needs at least one campaign in progress. The link stays on completed ones too, so
  // that they can still be opened.
  return (
    <Page title="Campaigns, Surveys" icon={Megaphone}>
      {campaigns.some(each => each.status === 'In Progress') && (
        <p class="text-base-content/70 text-sm italic">Please take time to respond. Your input is important</p>
      )}
      {!campaigns.length && <NoData>Nothing waits for your answer</NoData>}
      {campaigns.map(({ id, campaignDesc, stDate, enDate, campaignType, status }) => (
        <article
          key={id}
          class={`card-box flex items-center gap-3 text-sm ${status === 'Completed' ? 'bg-base-300!' : ''}`}
          aria-label={campaignDesc}
        >
          <div class="wrap-anywhere grid grow gap-1.5">
            <h2 class="line-clamp-4 font-semibold text-base">{campaignDesc}</h2>
            <p class="empty:hidden">
              {stDate && `From ${ldate(stDate)}`}
              {enDate && ` to ${ldate(enDate)}`}
            </p>
            <p>Type: {campaignType}</p>
            <p>
              Status: <Badge tone={tones[status]}>{status}</Badge>
            </p>
          </div>
          <a
            class={`btn ${status === 'In Progress' ? 'btn-primary' : 'btn-soft'}`}
            href={linkTo('/campaignlaunch/:id', id)}
            aria-label={`Select ${campaignDesc}`}
          >
            Select
          </a>
        </article>
      ))}
    </Page>
  )
}
