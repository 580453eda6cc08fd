import type { UploadStep } from '../../../contract/fields.ts'

/** Pictures made smaller on the device before they are sent. */

export interface Size {
  width: number
  height: number
}

/** No photo of a person or picture of a record shows larger than this. */
export const mostOfOne: Size = { width: 800, height: 800 }

/** A part of a picture, in its own pixels. */
export interface Area extends Size {
  x: number
  y: number
}

/** Decodes a picture, upright however the camera was held. */
export async function openPicture(file: File): Promise<ImageBitmap> {
  try {
    return await createImageBitmap(file)
  } catch {
    throw new Error(`${file.name} is no picture that can be read here. Save it as a JPEG or PNG first.`)
  }
}

/** The largest square in the middle. */
export function middleOf({ width, height }: Size): Area {
  const side = Math.min(width, height)
  return { x: Math.floor((width - side) / 2), y: Math.floor((height - side) / 2), width: side, height: side }
}

const endings = { 'image/jpeg': '.jpg', 'image/png': '.png' }

/** An area of the picture, or all of it, as a file of its own, scaled down to fit in. Nothing is scaled up. */
export async function cutOut(
  picture: ImageBitmap,
  area: Area | undefined,
  most: Size,
  name: string,
  type: keyof typeof endings = 'image/jpeg',
): Promise<File> {
  const { x, y, width, height } = area ?? { x: 0, y: 0, width: picture.width, height: picture.height }
  const scale = Math.min(1, most.width / width, most.height / height)
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width * scale))
  canvas.height = Math.max(1, Math.round(height * scale))
  const pen = canvas.getContext('2d')!
  if (type === 'image/jpeg') {
    // What is transparent would turn black.
    pen.fillStyle = 'white'
    pen.fillRect(0, 0, canvas.width, canvas.height)
  }
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, x, y, width, height, 0, 0, canvas.width, canvas.height)
  const content = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, type, 0.75))
  if (!content) throw new Error(`${name} is too large a picture for this device.`)
  return new File([content], name.replace(/(\.\w+)?$/, endings[type]), { type })
}

/** Some browsers read more than these, and others would then show an empty frame. */
const shownEverywhere = /^image\/(png|jpe?g|gif|webp)$/

/** A photo of a written page can still be read and printed at this size. */
const mostOfAny: Size = { width: 4000, height: 4000 }

/** Cameras note in a photo when and where it was taken: often, that is where the family lives. */
const hasNotes = async (file: File) =>
  file.type === 'image/jpeg' && (await file.slice(0, 100_000).text()).includes('Exif\0')

/**
 * The copy that goes through a channel. What is small enough already and can be seen by all stays as it is, unless it says
 * more than it shows.
 */
export async function copyFor({ width = 0, height = 0, crop }: UploadStep, file: File): Promise<File> {
  const tells = await hasNotes(file)
  const isSized = width > 0 && height > 0
  if (!isSized && !tells) return file
  const most = isSized ? { width, height } : mostOfAny
  const picture = await openPicture(file)
  const isSmall =
    picture.width <= most.width && picture.height <= most.height && (!crop || picture.width === picture.height)
  const area = crop ? middleOf(picture) : undefined
  const type = /png|gif/.test(file.type) ? 'image/png' : 'image/jpeg'
  const copy =
    isSmall && !tells && shownEverywhere.test(file.type) ? file : await cutOut(picture, area, most, file.name, type)
  picture.close()
  return copy
}
