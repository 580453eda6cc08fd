/*
 * Checks which addresses get a player in a frame, and into which kind an address is sorted.
 */
import { expect, it } from 'vitest'
import { frameOf, kindOf } from './media.ts'

const tube = 'https://www.youtube-nocookie.com/embed/a1B2_c3-D4e'

// The rows without a player hold the rule that the whole host and the scheme decide: a known name
// at the start of another host, in a query or in a path is not enough.
it.each([
  ['https://www.youtube.com/watch?v=a1B2_c3-D4e', tube],
  ['https://m.youtube.com/watch?list=x&v=a1B2_c3-D4e&t=9', tube],
  ['https://youtu.be/a1B2_c3-D4e?si=x', tube],
  ['https://www.youtube.com/embed/a1B2_c3-D4e', tube],
  ['https://vimeo.com/76979871', 'https://player.vimeo.com/video/76979871'],
  ['https://player.vimeo.com/video/76979871?h=8272103f6e', 'https://player.vimeo.com/video/76979871?h=8272103f6e'],
  ['https://www.youtube.com.example/embed/a1B2_c3-D4e', undefined],
  ['https://example.com/?u=https://youtu.be/a1B2_c3-D4e', undefined],
  ['javascript://youtu.be/a1B2_c3-D4e', undefined],
  ['/files/x/youtu.be', undefined],
])('the player for %s', (address, frame) => expect(frameOf(address)).toBe(frame))

// Capitals in the ending and a query after it make no difference.
it.each([
  ['/files/x/Sports%20day.JPG', 'picture'],
  ['https://example.com/film.mp4?size=2', 'video'],
  ['https://vimeo.com/76979871', 'site'],
  ['/files/x/Report.pdf', 'other'],
])('%s is of kind %s', (address, kind) => expect(kindOf(address)).toBe(kind))
