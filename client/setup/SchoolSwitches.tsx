import { signal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useMemo } from 'preact/hooks'
import { switchesInUse } from '../../contract/setup/features.ts'
import { allShown, type Switch, switchGroups } from '../../contract/setup/switches.ts'
import { SchoolOpt } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { useTask } from '../core/work/tasks.ts'
import { Button } from '../kit/Button.tsx'
import { Dialog } from '../kit/Dialog.tsx'
import { CloseButton } from '../kit/DialogButton.tsx'
import { AskFirst } from '../kit/discarding.ts'
import { saving } from '../kit/form/saving.ts'
import { Arrived } from '../kit/states.tsx'

interface Props {
  title: string
  /** Of the school; none while it is still to be chosen. */
  code: string | undefined
  onClose: () => void
  /** Stands above the switches. */
  children?: ComponentChildren
}

/** The features of one school. */
export function SchoolSwitches({ title, code = '', onClose, children }: Props) {
  const asked = useSubscription('adminSchool')
  const stored = SchoolOpt.findOne({ schoolId: code })
  const changed = useMemo(() => signal<Partial<Record<Switch, boolean>>>({}), [code])
  const isOn = (name: Switch) => changed.value[name] ?? (stored ? !!stored[name] : true)
  const isChanged = Object.keys(changed.value).length > 0
  const reset = () => {
    changed.value = {}
  }
  const update = useTask(async () => {
    const sent = changed.value
    if (stored) await SchoolOpt.update(stored._id, { set: sent })
    else await SchoolOpt.insert({ _id: code, schoolId: code, ...allShown, ...sent })
    if (changed.value === sent) reset()
  }, saving)
  return (
    <Dialog
      title={title}
      onClose={onClose}
      light={false}
      wide
      actions={
        <>
          <CloseButton />
          <Button look="soft" onClick={reset}>
            Reset
          </Button>
          <Button busy={update.busy} disabled={!isChanged} onClick={update}>
            Update
          </Button>
        </>
      }
    >
      <AskFirst when={isChanged} />
      {children && <div class="mb-4">{children}</div>}
      {code && (
        <Arrived of={asked}>
          <Switches isOn={isOn} onSwitch={(name, on) => (changed.value = { ...changed.value, [name]: on })} />
        </Arrived>
      )}
    </Dialog>
  )
}

const Switches = ({ isOn, onSwitch }: { isOn(name: Switch): boolean; onSwitch(name: Switch, on: boolean): void }) =>
  Object.entries(switchGroups).map(([heading, names]) => (
    <fieldset key={heading} class="mb-4 grid gap-x-8 sm:grid-cols-2">
      <legend class="mb-1 font-semibold">{heading}</legend>
      {(Object.entries(names) as [Switch, string][]).map(([name, label]) => (
        <label key={name} class="flex min-h-10 items-center gap-3 text-sm">
          <span class="grow">
            {label}
            {!switchesInUse.has(name) && <small class="text-base-content/70"> (not in use)</small>}
          </span>
          <input
            type="checkbox"
            class="toggle toggle-primary"
            checked={isOn(name)}
            onChange={event => onSwitch(name, event.currentTarget.checked)}
          />
        </label>
      ))}
    </fieldset>
  ))
