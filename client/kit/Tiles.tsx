import type { LucideIcon } from 'lucide-preact'
import { address, read, shown as regions } from '../core/navigation/router.ts'
import { type Subject, state } from '../core/person/state.ts'
import { offers } from '../core/school/features.ts'

export interface Tile {
  /** An icon, or the address of a picture. */
  icon: LucideIcon | string
  /** Its name, on one line or two. */
  lines: [string, string?]
  /** Where it leads. What a press does comes first, so that it can set what the next screen is about. */
  href?: string
  onPress?: () => void
  /** Shows only then, and only to those for whom the page is that it leads to. */
  when?: boolean
  /** How much waits behind it; nothing shows for 0. */
  count?: number
}

export const tile = (icon: Tile['icon'], href: string, lines: Tile['lines'], when = true): Tile => ({
  icon,
  href,
  lines,
  when,
})

/** Those of them that the person has. */
export const offered = (tiles: Tile[]) =>
  tiles.filter(({ href, when = true }) => when && (!href?.startsWith('/') || offers(href)))

/** Ways to go, as large as a thumb. */
export function Tiles({ of }: { of: Tile[] }) {
  return (
    <div class="tiles">
      {offered(of).map(tile => (
        <TileCard key={of.indexOf(tile)} {...tile} />
      ))}
    </div>
  )
}

const firstStep = (address: string) => address.toLowerCase().split(/[/?]/)[1]

/** What the address opens. That of a home opens what shows beside the tiles before any is pressed. */
function openStep() {
  const step = firstStep(address.value.path)
  const { left, right } = regions.value ?? {}
  return !step || step === left?.toLowerCase() ? right?.toLowerCase() : step
}

/** Several lead to one screen, such as those of a teacher's classes: it is the one that names what the page is about. */
function isOpen(href: string) {
  const step = firstStep(href)
  // A telephone number has none.
  if (!step || step !== openStep()) return false
  const { about } = read(new URL(href, location.href))
  return Object.entries(about).every(([part, id]) => !id || state[part as keyof Subject] === id)
}

function TileCard({ icon: Icon, lines: [name, more], href, onPress, count }: Tile) {
  const content = (
    <>
      {typeof Icon === 'string' ? (
        <img src={Icon} alt="" class="size-10 self-center rounded-full object-cover" />
      ) : (
        <span class="tile-icon self-center">
          <Icon size={20} />
        </span>
      )}
      {!!count && <span class="badge badge-error badge-sm absolute top-1 right-1">{count}</span>}
      <span class="tile-label">
        {name} {more && <span>{more}</span>}
      </span>
    </>
  )
  return href ? (
    <a class="tile" href={href} aria-current={isOpen(href) ? 'page' : undefined} onClick={onPress}>
      {content}
    </a>
  ) : (
    <button type="button" class="tile" onClick={onPress}>
      {content}
    </button>
  )
}
