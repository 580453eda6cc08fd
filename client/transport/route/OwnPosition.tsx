/*
 * Lets the viewer set the position from which the distance of the bus is measured. A press writes
 * to the shared lastPosition, from which LiveMap works out held and passes it back in here. So
 * held may also be the place from the profile, before the button was ever pressed.
 */
import { LocateFixed } from 'lucide-preact'
import { type Position, writePosition } from '../../../contract/position.ts'
import { currentPosition, lastPosition } from '../../core/device/position.ts'
import { _ } from '../../core/texts/index.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'

/** Where the viewer is, by which the distance of the bus is reckoned. It stays on the device. */
export function OwnPosition({ held }: { held: Position | undefined }) {
  const locate = useTask(
    async () => {
      try {
        // The value is set only after the wait has succeeded, so a failed search leaves the former
        // position standing.
        lastPosition.value = await currentPosition(5000)
        toast.info('Got your current position.')
      } catch {
        // The failure ends here with a message, so the task itself finishes normally and the
        // button can be pressed again.
        toast.error('could not get your gps position', 'Error')
      }
    },
    { reads: true },
  )
  return (
    <div class="mt-4 grid justify-items-start gap-2 border-base-300 border-t pt-4 text-sm">
      <Button look="soft" busy={locate.busy} onClick={locate}>
        <LocateFixed size={18} /> {_('gpsshow_5', 'Set my Current Position')}
      </Button>
      <p>
        {held
          ? `${_('gpsshow_6', 'Check your position on map is correct.')} - [${writePosition(held)}]`
          : _('gpsshow_7', 'You need to set your position to get correct alert.')}
      </p>
      <small class="text-base-content/70">
        {_(
          'gpsshow_8',
          "To get correct alert, you need to set your correct current position using or make sure you have entered your home position using 'Manage Profile'",
        )}
      </small>
    </div>
  )
}
