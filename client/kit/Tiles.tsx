import type { LucideIcon } from 'lucide-preact'
import { address, shown as regions } from '../core/navigation/router.ts'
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
  const shown = offered(of)
  // Of several that lead to one screen, such as a family's buses, the address doesn't tell which it was.
  const open = shown.filter(({ href }) => href && isOpen(href))
  return (
    <div class="tiles">
      {shown.map(tile => (
        <TileCard key={of.indexOf(tile)} {...tile} open={open.length === 1 && open[0] === tile} />
      ))}
    </div>
  )
}

const firstStep = (address: string) => address.toLowerCase().split(/[/?]/)[1]

/** By its address, or as what a home shows beside its tiles before any is pressed. */
const isOpen = (href: string) => {
  const step = firstStep(href)
  // A telephone number has none.
  return !!step && (step === firstStep(address.value.path) || step === regions.value?.right?.toLowerCase())
}

function TileCard({ icon: Icon, lines: [name, more], href, onPress, count, open }: Tile & { open: boolean }) {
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
    <a class="tile" href={href} aria-current={open ? 'page' : undefined} onClick={onPress}>
      {content}
    </a>
  ) : (
    <button type="button" class="tile" onClick={onPress}>
      {content}
    </button>
  )
}
