import { ldate } from '../core/school/helpers.ts'
import { _ } from '../core/texts/index.ts'
import { Details } from '../kit/Details.tsx'
import { orPlaceholder } from '../kit/Photo.tsx'

// What the pages of students and employees are made of

/** What somebody takes part in, and where. Empty where no activity is given. */
export const activity = (takesPart?: string, trains?: string, partOf?: string) =>
  takesPart && (
    <Details
      of={[
        [_('stdInfo_60', 'Actively Participates in'), takesPart],
        [_('stdInfo_61', 'Training School'), trains],
        [_('stdInfo_62', 'Part of Team/Club'), partOf],
      ]}
    />
  )

interface Award {
  badgeDesc: string
  badgeUrl?: string
  awardDt: Date
  points?: number
}

/** Badges and awards, each with the day on which it was given. */
export const Awards = ({ of, on, points }: { of: readonly Award[]; on: string; points?: string }) => (
  <ul class="grid gap-2">
    {of.map((award, index) => (
      <li key={index} class="flex items-center gap-3">
        <img src={award.badgeUrl || '/no-pic.jpg'} alt="" class="size-10 shrink-0" onError={orPlaceholder} />
        <span>
          <b class="font-medium">{award.badgeDesc}</b>
          <br />
          <small class="text-base-content/70">
            {points && award.points != null && `${points}: ${award.points} · `}
            {on} {ldate(award.awardDt)}
          </small>
        </span>
      </li>
    ))}
  </ul>
)

export const currentBadges = <B extends { expDt: Date }>(badges: readonly B[] = []) =>
  badges.filter(badge => badge.expDt > new Date())
