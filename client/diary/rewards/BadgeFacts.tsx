import { Badges, type SchlBadge } from '../../../contract/diary/badges.ts'
import { Details } from '../../kit/Details.tsx'
import { master } from '../../kit/masters/master.ts'
import { BadgePicture } from '../given/GivenParts.tsx'

export const badges = master(Badges, {
  create: { title: 'Create Badge' },
  update: {
    copied: {
      fields: ['desc', 'points', 'badgeUrl', 'tempUrl'],
      change: 'It is another badge from now on. What was given stays as it is.',
      slip: 'It was entered wrongly. What was given is corrected, and the points with it.',
    },
  },
  deleted: 'Badge has been deleted.',
})

export const BadgeFacts = ({ of, large }: { of: SchlBadge; large?: boolean }) => (
  <div class="flex items-start justify-between gap-3">
    <Details
      of={[
        ['Description', of.desc],
        ['Type', of.typeb],
        ['Points', of.points],
        ['Applicable for', of.applicableFor],
      ]}
    />
    <BadgePicture of={of.badgeUrl} class={large ? 'size-25' : undefined} />
  </div>
)
