import type { ComponentChildren } from 'preact'
import { ldate } from '../core/helpers.ts'
import { _ } from '../core/texts/index.ts'
import { orPlaceholder } from '../kit/Photo.tsx'

// What the pages of students and employees are made of

type Line = [label: string, value: ComponentChildren]

/** What is known of a person, line by line. Lines that don't apply may be left out with `false`. */
export const Details = ({ of }: { of: (Line | false)[] }) => (
  <dl class="grid grid-cols-[minmax(7rem,auto)_minmax(0,1fr)] gap-x-4 gap-y-1.5 text-sm">
    {of.map(
      line =>
        line && (
          <div key={line[0]} class="contents">
            <dt class="text-base-content/70">{line[0]}</dt>
            <dd class="wrap-anywhere whitespace-pre-line font-medium">{line[1]}</dd>
          </div>
        ),
    )}
  </dl>
)

/** Texts under their headings, as far as there are any. */
export const Texts = ({ of }: { of: Line[] }) => (
  <div class="grid gap-4 empty:hidden">
    {of.map(
      ([title, text]) =>
        text && (
          <section key={title}>
            <h3 class="mb-1 font-semibold">{title}</h3>
            <div class="wrap-anywhere whitespace-pre-line text-sm">{text}</div>
          </section>
        ),
    )}
  </div>
)

/** What somebody takes part in, and where: nothing without the first. */
export const pursuit = (takesPart?: string, trains?: string, partOf?: string) =>
  takesPart && (
    <Details
      of={[
        [_('stdInfo_60', 'Actively Participates in'), takesPart],
        [_('stdInfo_61', 'Training School'), trains],
        [_('stdInfo_62', 'Part of Team/Club'), partOf],
      ]}
    />
  )

/** Points that somebody has earned; none don't show. */
export const Points = ({ of }: { of: number | undefined }) =>
  of ? <span class="badge badge-success badge-soft">{of}</span> : null

interface Award {
  badgeDesc: string
  badgeUrl?: string
  awardDt: Date
  points?: number
}

/** Badges and awards, each with the day on which it was given. */
export const Awards = ({ of, on, points }: { of: readonly Award[]; on: string; points?: string }) => (
  <ul class="grid gap-2">
    {of.map((award, place) => (
      <li key={place} class="flex items-center gap-3">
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
