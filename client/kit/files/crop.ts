import { type Area, middleOf, type Size } from '../../core/service/pictures.ts'

/** The square that is cut out of a picture. It never leaves the picture, nor gets too small to be of use or to be held. */
const leastOf = ({ width, height }: Size) => Math.min(width, height, Math.max(100, width / 8, height / 8))

export interface Point {
  x: number
  y: number
}

const within = (value: number, from: number, to: number) => Math.min(Math.max(value, from), to)

/** The square that a pointer draws from one corner to where it is now. */
export function drawn(corner: Point, to: Point, picture: Size): Area {
  const right = to.x >= corner.x
  const down = to.y >= corner.y
  const room = Math.min(right ? picture.width - corner.x : corner.x, down ? picture.height - corner.y : corner.y)
  const wanted = Math.max(Math.abs(to.x - corner.x), Math.abs(to.y - corner.y), leastOf(picture))
  const side = Math.min(wanted, room)
  return tidy({ x: right ? corner.x : corner.x - side, y: down ? corner.y : corner.y - side, side }, picture)
}

/** The square that a tap begins with. */
export function around({ x, y }: Point, picture: Size): Area {
  const side = middleOf(picture).width / 2
  return tidy({ x: x - side / 2, y: y - side / 2, side }, picture)
}

export const moved = ({ x, y, width }: Area, by: Point, picture: Size): Area =>
  tidy({ x: x + by.x, y: y + by.y, side: width }, picture)

/** Larger or smaller about its middle. */
export const resized = ({ x, y, width }: Area, by: number, picture: Size): Area =>
  tidy({ x: x - by / 2, y: y - by / 2, side: width + by }, picture)

function tidy({ x, y, side: wanted }: Point & { side: number }, picture: Size): Area {
  const most = middleOf(picture).width
  const side = Math.round(within(wanted, leastOf(picture), most))
  return {
    x: Math.round(within(x, 0, picture.width - side)),
    y: Math.round(within(y, 0, picture.height - side)),
    width: side,
    height: side,
  }
}
