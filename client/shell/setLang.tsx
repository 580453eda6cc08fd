/*
 * Lets a person pick a language and applies it on pressing the button. The choice is held in a
 * signal as a language code, and the task behind the button hands that code to the text module
 * before a notice confirms it.
 */
import { useSignal } from '@preact/signals'
import { Languages } from 'lucide-preact'
import { setLanguage } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { useTask } from '../core/work/tasks.ts'
import { Button } from '../kit/Button.tsx'
import { QuestionInput } from '../kit/Notices.tsx'
import { Card, Page } from '../kit/Page.tsx'

/**
 * The keys are the codes passed to setLanguage; the values are only labels, so picking Tamil
 * stores 'ta'.
 */
const languages = { en: 'English', ta: 'Tamil', kn: 'Kannada', hn: 'Hindi', jp: 'Japanese', tl: 'Telugu' }

export default function SetLang() {
  const chosen = useSignal('')
  const choose = useTask(
    async () => {
      // Nothing is preselected, so a press without a choice ends here.
      if (!chosen.value) return
      await setLanguage(chosen.value)
      toast.info(`Your are now set for - ${chosen.value}`)
    },
    { reads: true },
  )
  return (
    <Page title="Select Language" icon={Languages}>
      <Card>
        <QuestionInput
          title="Select Language"
          type="radio"
          choices={Object.entries(languages).map(([value, label]) => ({ value, label }))}
          autofocus={false}
          value={chosen.value}
          onValue={code => (chosen.value = code)}
        />
        <Button class="mt-4" busy={choose.busy} onClick={choose}>
          Set Chosen Language
        </Button>
      </Card>
    </Page>
  )
}
