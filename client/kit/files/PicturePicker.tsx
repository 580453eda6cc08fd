/*
 * Upload, camera and address all end in `show`, which checks the name, opens the picture and puts
 * it in `picked`. Only then do the crop view and the Save button appear. `area` holds the square
 * to cut out, or undefined for the whole picture. `save` passes the cut picture to `onSave` and
 * drops the pick if that answers true. A pick is replaced or dropped through `clear`, which frees
 * its object URL.
 */
import { useSignal } from '@preact/signals'
import { Camera as CameraIcon, Link, Upload } from 'lucide-preact'
import { useEffect, useRef } from 'preact/hooks'
import { type Area, cutOut, mostOfOne, openPicture } from '../../core/service/pictures.ts'
import { ask } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../Button.tsx'
import { Dialog } from '../Dialog.tsx'
import { useOpen } from '../DialogButton.tsx'
import { Camera, hasCameraProgram } from './Camera.tsx'
import { Crop } from './Crop.tsx'
import { FileButton } from './FileButton.tsx'

/**
 * Only the last ending counts, in capitals or not: cat.PNG passes, cat.png.txt does not.
 */
const endings = /\.(jpe?g|png|gif)$/i
const onlyPictures = '.jpg, .jpeg, .png, .gif files only please'

/**
 * The file is named by the last part of the path, so /x/cat.png gives cat.png, whose ending `show`
 * then tests.
 */
async function fetchPicture(address: string) {
  // A fetch rejects when the network fails or the other site does not let this page read the
  // answer. Turned into undefined, that gets the same message as an error status.
  const answer = await fetch(address).catch(() => undefined)
  if (!answer?.ok) throw new Error('This address gives its picture to no one else. Save the picture, then use Upload.')
  return new File([await answer.blob()], new URL(address).pathname.split('/').pop()!)
}

/**
 * Takes a picture from the device, the camera or an address, lets people cut out a square, and gives it on at most 800
 * pixels wide and high.
 */
export function PicturePicker({ onSave }: { onSave: (photo: File) => Promise<boolean> }) {
  const picked = useSignal<{ file: File; src: string; picture: ImageBitmap } | undefined>(undefined)
  const area = useSignal<Area | undefined>(undefined)
  const camera = useOpen()

  const clear = () => {
    // An object URL keeps its file in memory until it is revoked.
    if (picked.peek()) URL.revokeObjectURL(picked.peek()!.src)
    // An area is measured on its own picture and would mean nothing on the next one.
    picked.value = area.value = undefined
  }
  // The effect does nothing but return `clear`, which then runs when the picker goes away.
  useEffect(() => clear, [])

  // On a phone the picture alone can fill the screen.
  const actions = useRef<HTMLDivElement>(null)
  useEffect(() => actions.current?.scrollIntoView({ block: 'nearest' }), [picked.value])

  const show = useTask(async (file: File) => {
    if (!endings.test(file.name)) throw new Error(onlyPictures)
    const picture = await openPicture(file)
    // The former pick is cleared only after the new picture has opened, so a refused or unreadable
    // file leaves it and its area as they were.
    clear()
    picked.value = { file, picture, src: URL.createObjectURL(file) }
  })
  const askAddress = useTask(async () => {
    const answer = await ask({
      title: 'Url',
      inputs: [{ label: 'Image URL (to a public image on the Internet)', placeholder: 'https://' }],
      // The whole address has to end like a picture, so one that ends in cat.png?w=2 is refused
      // before anything is fetched.
      refuse: ([address = '']) => (/^https?:/.test(address) && endings.test(address) ? undefined : onlyPictures),
      cancel: 'Cancel',
    })
    if (answer) await show(await fetchPicture(answer[0]!))
  })
  const save = useTask(async () => {
    const { file, picture } = picked.value!
    const photo = await cutOut(picture, area.value, mostOfOne, file.name)
    // If `onSave` answers false, the picture and its area stay, and Save can be pressed again.
    if (await onSave(photo)) clear()
  })

  const cameraButton = (
    <>
      <CameraIcon size={18} /> Camera
    </>
  )
  return (
    <div class="grid gap-4">
      <div class="flex flex-wrap gap-2">
        <FileButton accept=".jpg,.jpeg,.png,.gif" onFiles={([file]) => show(file!)}>
          <Upload size={18} /> Upload
        </FileButton>
        {hasCameraProgram() ? (
          <FileButton accept="image/*" capture="environment" onFiles={([file]) => show(file!)}>
            {cameraButton}
          </FileButton>
        ) : (
          <Button look="soft" onClick={camera.open}>
            {cameraButton}
          </Button>
        )}
        <Button look="soft" onClick={askAddress}>
          <Link size={18} /> Url
        </Button>
      </div>
      {picked.value && (
        <>
          <p class="text-base-content/70 text-sm">
            <span class="pointer-coarse:hidden">Click and drag on the image to crop</span>
            <span class="not-pointer-coarse:hidden">Tap the image to crop</span>, then hit Save below.
          </p>
          <Crop
            src={picked.value.src}
            picture={picked.value.picture}
            area={area.value}
            onArea={next => (area.value = next)}
          />
          <div ref={actions} class="flex scroll-mb-24 flex-wrap items-center justify-end gap-2">
            {save.busy && <span class="grow text-base-content/70 text-sm">Loading.. Thanks for being patient.</span>}
            {area.value && (
              <Button look="ghost" onClick={() => (area.value = undefined)}>
                Whole picture
              </Button>
            )}
            <Button busy={save.busy} onClick={save}>
              Save
            </Button>
          </div>
        </>
      )}
      {camera.shown && <TakePhoto onClose={camera.close} onPhoto={show} />}
    </div>
  )
}

/**
 * Takes a still from the live camera, for devices where `hasCameraProgram` is false.
 */
function TakePhoto({ onPhoto, onClose }: { onPhoto: (photo: File) => void; onClose: () => void }) {
  const video = useSignal<HTMLVideoElement | undefined>(undefined)
  const take = useTask(async () => {
    // This copies the frame now in view. The button is disabled until `onReady` has given the
    // video element, so there is a value here.
    const picture = await createImageBitmap(video.value!)
    // The picture serves as its own size limit, so it is not made smaller until Save.
    onPhoto(await cutOut(picture, undefined, picture, 'Photo', 'image/png'))
    // If taking the photo fails, this is not reached and the dialog stays open.
    onClose()
  })
  return (
    <Dialog
      title="Camera"
      onClose={onClose}
      actions={
        <Button disabled={!video.value} onClick={take}>
          <CameraIcon size={18} /> Take photo
        </Button>
      }
    >
      <Camera onReady={ready => (video.value = ready)} />
    </Dialog>
  )
}
