/*
 * Checks the arithmetic of the crop square. Each row has a name, the area that a function of
 * crop.ts gives, and the square wanted.
 */
import { expect, it } from 'vitest'
import { around, drawn, moved, resized } from './crop.ts'

/**
 * In this picture the least side is 100, from 800 / 8, and the greatest is 600, its height. The
 * wanted squares rest on both.
 */
const picture = { width: 800, height: 600 }
const square = (x: number, y: number, width: number) => ({ x, y, width, height: width })

// Drawn from 790, 590 there is room for 10 only, so the side is raised to 100 and the square
// pushed back to 700, 500.
it.each([
  ['drawn down to the right', drawn({ x: 100, y: 50 }, { x: 400, y: 100 }, picture), square(100, 50, 300)],
  ['drawn up to the left', drawn({ x: 700, y: 500 }, { x: 600, y: 250 }, picture), square(450, 250, 250)],
  ['drawn beyond the edge', drawn({ x: 500, y: 200 }, { x: 900, y: 900 }, picture), square(500, 200, 300)],
  ['drawn too small', drawn({ x: 300, y: 300 }, { x: 303, y: 302 }, picture), square(300, 300, 100)],
  ['drawn from a corner without room', drawn({ x: 790, y: 590 }, { x: 800, y: 600 }, picture), square(700, 500, 100)],
  ['tapped for near an edge', around({ x: 790, y: 300 }, picture), square(500, 150, 300)],
  ['moved out of the picture', moved(square(100, 100, 200), { x: -300, y: 900 }, picture), square(0, 400, 200)],
  ['grown at an edge', resized(square(0, 0, 200), 100, picture), square(0, 0, 300)],
  ['grown beyond the picture', resized(square(100, 0, 590), 100, picture), square(50, 0, 600)],
  ['shrunk to nothing', resized(square(100, 100, 200), -500, picture), square(350, 350, 100)],
  [
    'in a picture smaller than the least',
    drawn({ x: 0, y: 0 }, { x: 9, y: 9 }, { width: 60, height: 80 }),
    square(0, 0, 60),
  ],
])('a square %s', (_, area, wanted) => expect(area).toEqual(wanted))
