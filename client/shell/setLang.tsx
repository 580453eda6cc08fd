import { useSignal } from '@preact/signals'
import { Languages } from 'lucide-preact'
import { setLanguage } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { useTask } from '../core/work/tasks.ts'
import { Button } from '../kit/Button.tsx'
import { Card, Page } from '../kit/Page.tsx'

const languages = { en: 'English', ta: 'Tamil', kn: 'Kannada', hn: 'Hindi', jp: 'Japanese', tl: 'Telugu' }

export default function SetLang() {
  const chosen = useSignal<string | undefined>(undefined)
  const choose = useTask(async () => {
    if (!chosen.value) return
    await setLanguage(chosen.value)
    toast.info(`Your are now set for - ${chosen.value}`)
  })
  return (
    <Page title="Select Language" icon={Languages}>
      <Card>
        <fieldset class="grid gap-1">
          <legend class="sr-only">Select Language</legend>
          {Object.entries(languages).map(([code, label]) => (
            <label key={code} class="flex min-h-11 items-center gap-3">
              <input
                type="radio"
                name="language"
                class="radio radio-primary"
                checked={chosen.value === code}
                onChange={() => {
                  chosen.value = code
                }}
              />
              {label}
            </label>
          ))}
        </fieldset>
        <Button class="mt-4" busy={choose.busy} onClick={choose}>
          Set Choosen Language
        </Button>
      </Card>
    </Page>
  )
}
