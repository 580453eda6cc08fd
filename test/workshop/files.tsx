/*
 * Tries the inputs for files and pictures without a form or a server record behind them. Each
 * `Field` keeps its own value and its own files under way, passes both to the input and shows
 * below it what has been stored. The photo picker, the video and the side panel stand beside them
 * on their own.
 */
import { useSignal } from '@preact/signals'
import { useMemo } from 'preact/hooks'
import FilesInput from '../../client/kit/files/FilesInput.tsx'
import PictureInput from '../../client/kit/files/PictureInput.tsx'
import { PicturePicker } from '../../client/kit/files/PicturePicker.tsx'
import { Rep } from '../../client/kit/files/Rep.tsx'
import { StoredFiles } from '../../client/kit/files/StoredFiles.tsx'
import { filesIn, type Kept } from '../../client/kit/files/stored.ts'
import { Files as Chosen } from '../../client/kit/files/underWay.tsx'
import { Video } from '../../client/kit/files/Video.tsx'
import { Card } from '../../client/kit/Page.tsx'
import SlidePanel from '../../client/shell/SlidePanel.tsx'
import { SchlBadge } from '../../contract/diary/badges.ts'
import { lookOf } from '../../contract/fields.ts'
import { ImagesC1Schema, ImagesCSchema } from '../../contract/people/pictures.ts'

/**
 * Pairs an input with the schema field it is to serve; `lookOf` derives the input's settings from
 * that field, so they are not repeated here.
 */
const inputs = {
  Pictures: { Input: FilesInput, field: ImagesCSchema.entries.attachURL },
  Files: { Input: FilesInput, field: ImagesC1Schema.entries.attachURL },
  Badge: { Input: PictureInput, field: SchlBadge.entries.badgeUrl },
}

export default function Files() {
  const photo = useSignal<string | undefined>(undefined)
  return (
    <>
      {Object.keys(inputs).map(name => (
        <Field key={name} name={name as keyof typeof inputs} />
      ))}
      <Card title="Photo">
        <PicturePicker
          onSave={async file => {
            // Decodes the picture to learn its real size. A file that is no readable picture makes
            // this throw, and the line shown below the picker stays as it was.
            const { width, height } = await createImageBitmap(file)
            photo.value = `${file.name}: ${file.type}, ${width} × ${height}`
            return true
          }}
        />
        <output>{photo}</output>
      </Card>
      <Card title="Video">
        <Video src="https://youtu.be/a1B2_c3-D4e" />
      </Card>
      <Rep />
      <SlidePanel />
    </>
  )
}

function Field({ name }: { name: keyof typeof inputs }) {
  const { Input, field } = inputs[name]
  // Starts out as `undefined`, as for a record with nothing stored. `now` reads it with `peek`,
  // which gives the latest value without tying the reader to later changes.
  const value = useSignal<Kept | undefined>(undefined)
  // Made once for the life of the field. A new one at each render would lose sight of the files
  // still under way.
  const files = useMemo(() => new Chosen(), [])
  // Reading the signal here renders the field again whenever the number of files under way
  // changes.
  const moving = files.moving.value.length
  return (
    <Card title={name}>
      <Input
        id={name}
        look={lookOf(field)}
        value={value.value}
        onValue={next => {
          value.value = next
        }}
        problem={undefined}
        now={() => value.peek()}
        files={files.of(name)}
      />
      <output>{moving ? `${moving} to wait for` : ''}</output>
      <StoredFiles files={filesIn(value.value)} />
    </Card>
  )
}
