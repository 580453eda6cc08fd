import type { LucideIcon } from 'lucide-preact'

export interface Tile {
  /** An icon, or the address of a picture. */
  icon: LucideIcon | string
  /** Its name, and a second line. */
  lines: [string, string?]
  /** Where it leads. What a press does comes first, so that it can set what the next screen is about. */
  href?: string
  onPress?: () => void
  /** Shows only then. */
  when?: boolean
  /** How much waits behind it; nothing shows for 0. */
  count?: number
}

/** Ways to go, as large as a thumb. */
export const Tiles = ({ of }: { of: Tile[] }) => (
  <div class="tiles">{of.map((tile, place) => tile.when !== false && <TileCard key={place} {...tile} />)}</div>
)

function TileCard({ icon: Icon, lines: [name, more], href, onPress, count }: Tile) {
  const content = (
    <>
      {typeof Icon === 'string' ? (
        <img src={Icon} alt="" class="size-10 rounded-full object-cover" />
      ) : (
        <span class="tile-icon">
          <Icon size={20} />
        </span>
      )}
      {!!count && <span class="badge badge-error badge-sm absolute top-2 right-2 text-white">{count}</span>}
      <b>{name}</b>
      {more && <small>{more}</small>}
    </>
  )
  return href ? (
    <a class="tile" href={href} onClick={onPress}>
      {content}
    </a>
  ) : (
    <button type="button" class="tile" onClick={onPress}>
      {content}
    </button>
  )
}
