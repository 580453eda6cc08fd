import { wholeAddress } from '../core/navigation/links.ts'

/**
 * Editors type colours, heights and times as they know them from elsewhere. What has the right form goes into the page;
 * anything else counts as not given.
 */

/** A height or a position, such as "80vh". */
export const lengthOf = (text = '') => text.trim().match(/^\d{1,4}(\.\d+)?(px|vh|rem|em|%)$/i)?.[0]

/** A time such as "5s", in milliseconds. */
export function timeOf(text = '') {
  const [, number = 0, unit = ''] = text.trim().match(/^(\d{1,5}(?:\.\d+)?)(m?s)$/i) ?? []
  return Number(number) * (unit.toLowerCase() === 's' ? 1000 : 1)
}

/** A picture for the background of a text. */
export function pictureOf(address = '') {
  const whole = address && wholeAddress(address)
  return whole ? `url("${whole}")` : undefined
}

type Rgb = readonly number[]

let pen: CanvasRenderingContext2D | undefined

/** What a colour looks like on white; nothing when it is none. */
function rgbOf(colour = ''): Rgb | undefined {
  if (!CSS.supports('color', colour)) return undefined
  pen ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })!
  for (const paint of ['white', colour]) {
    pen.fillStyle = paint
    pen.fillRect(0, 0, 1, 1)
  }
  return [...pen.getImageData(0, 0, 1, 1).data.slice(0, 3)]
}

function luminance(colour: Rgb) {
  const [red, green, blue] = colour.map(part => {
    const share = part / 255
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

/** From 1 for the same colour to 21 for black on white. Texts need 4.5. */
export function contrast(one: Rgb, other: Rgb) {
  const [dark, light] = [luminance(one), luminance(other)].sort((a, b) => a - b)
  return (light! + 0.05) / (dark! + 0.05)
}

const white = [255, 255, 255]
const inks: Rgb[] = [[35, 42, 59], white, [0, 0, 0]]

/** The colour for a text: the wanted one if it can be read there, else the first of ours that can. */
export const inkOn = (background: Rgb, wanted?: Rgb) =>
  [...(wanted ? [wanted] : []), ...inks].find(ink => contrast(ink, background) >= 4.5)!

const written = (colour: Rgb) => `rgb(${colour.join(' ')})`

/** The colours that a school chose for a part of its page, so that what stands there can be read. */
export function colours(background: string | undefined, text?: string) {
  const ground = rgbOf(background)
  return {
    backgroundColor: ground && written(ground),
    color: ground || text ? written(inkOn(ground ?? white, rgbOf(text))) : undefined,
  }
}

/** The colours of a text on a picture: an edge and a plate set it off from whatever is behind it. */
export function coloursOnPicture(text: string | undefined, shadow?: string) {
  const ink = rgbOf(text) ?? white
  const against = inkOn(ink)
  const edge = written(rgbOf(shadow) ?? against)
  return {
    color: written(ink),
    textShadow: `0 1px ${edge}, 0 0 1px ${edge}`,
    backgroundColor: `rgb(${against.join(' ')} / 0.72)`,
  }
}

/** The colour of a text on the dark strip at the foot of a picture, which lets even a white one through as grey. */
export const colourOnShade = (text: string | undefined) => ({ color: written(inkOn([102, 102, 102], rgbOf(text))) })
