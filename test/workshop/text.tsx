/*
 * Takes a formatted text through writing, storing, reopening and showing. The first editor writes
 * each change into a signal, whose markup is printed as plain text below it. The second ignores
 * what is typed and gets new values only from its button. The last card shows the markup typed
 * there, or the stored message while that is empty.
 */
import { useSignal } from '@preact/signals'
import { useMemo } from 'preact/hooks'
import { Button } from '../../client/kit/Button.tsx'
import { Files } from '../../client/kit/files/underWay.tsx'
import { Html } from '../../client/kit/Html.tsx'
import { Card } from '../../client/kit/Page.tsx'
import RichInput from '../../client/kit/rich/RichInput.tsx'

const old = '<p>Dear parents,</p><p><br></p><p align="center">the <font color="#ff0000">annual day</font> is near.</p>'

/** Formatted texts: written, stored, opened again, and shown with whatever somebody may have put into them. */
export default function Text() {
  const message = useSignal<string | undefined>(old)
  // Kept across renders, so both editors go on using the same object after a change redraws the
  // page.
  const files = useMemo(() => new Files(), [])
  // Serves as the key of the first editor: a new number makes Preact drop it and mount another,
  // which starts from the stored message.
  const opened = useSignal(0)
  // The button builds the next text from the length of the last: first Text 0, then Text 13, then
  // Text 14, which is 14 long again and so stays.
  const note = useSignal('')
  const markup = useSignal('')
  return (
    <>
      <Card>
        <div class="field">
          <label for="message">Message</label>
          <RichInput
            key={opened.value}
            id="message"
            look={{ label: 'Message', placeholder: 'Please type your note here..' }}
            value={message.value}
            onValue={value => {
              message.value = value
            }}
            now={() => message.peek()}
            files={files.of('message')}
          />
        </div>
        <output aria-label="Stored message" class="wrap-anywhere">
          {message.value}
        </output>
        <Button onClick={() => opened.value++}>Open again</Button>
      </Card>
      <Card>
        <RichInput
          id="note"
          look={{ label: 'Note', height: 100, toolbar: ['link', 'picture', 'video', 'rule'] }}
          value={note.value}
          onValue={() => {}}
          now={() => note.peek()}
          files={files.of('note')}
        />
        <Button onClick={() => (note.value = `<p>Text ${note.value.length}</p>`)}>Another text arrives</Button>
      </Card>
      <Card title="Shown">
        <textarea
          class="textarea w-full"
          aria-label="Markup"
          value={markup.value}
          onInput={event => {
            markup.value = event.currentTarget.value
          }}
        />
        <div data-shown>
          <Html of={markup.value || message.value} />
        </div>
      </Card>
    </>
  )
}
