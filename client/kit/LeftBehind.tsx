import { Button } from './Button.tsx'

interface Props {
  /** Where something was chosen that the school doesn't have. */
  places: number[]
  onGo: (place: number) => void
}

/** Who ticks and goes on believes that the question is answered, and would have said nothing. */
export function LeftBehind({ places, onGo }: Props) {
  if (!places.length) return null
  return (
    <div class="flex items-center justify-between gap-2 rounded-field bg-warning/15 py-1.5 pr-1.5 pl-3 text-sm">
      <p>{places.length === 1 ? 'Another answer is' : `${places.length} other answers are`} not submitted yet.</p>
      <Button look="ghost" onClick={() => onGo(places[0]!)}>
        Go there
      </Button>
    </div>
  )
}
