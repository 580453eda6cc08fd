/*
 * Sets up the badge records for the master screens and lays out the facts of one badge. The badge
 * list and the detail page both use the two, so a change here shows in both.
 */
import { Badges, type SchlBadge } from '../../../contract/diary/badges.ts'
import { meanings } from '../../../contract/meant.ts'
import { Details } from '../../kit/Details.tsx'
import { master } from '../../kit/masters/master.ts'
import { BadgePicture } from '../given/GivenParts.tsx'

export const badges = master(Badges, {
  create: { title: 'Create Badge' },
  update: {
    copied: { fields: ['desc', 'points', 'badgeUrl', 'tempUrl'], ...meanings.badge },
  },
  deleted: 'Badge has been deleted.',
})

/**
 * Without `large` the class is undefined, which leaves the picture's size to BadgePicture.
 */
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
