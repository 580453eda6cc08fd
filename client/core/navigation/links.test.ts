/*
 * Runs `openingOf` over addresses as people write them, with the platform and the settings passed
 * in, so that neither the device nor the loaded configuration decides the outcome.
 */
import { expect, test } from 'vitest'
import type { Config } from '../service/config.ts'
import { type LinkOptions, openingOf } from './links.ts'

const settings = {
  videoMeetingDomain: 'meet.example',
  documentViewerAddress: 'https://viewer.example/?url=',
} as Config
/**
 * It has no `leaveOnWeb`, so the web falls back to `leave`: that is why "/clsHome" stays with the
 * page there too.
 */
const all: LinkOptions = { leave: ['#', '/'], meetings: true }

// `encodeURI` turns "%20" into "%2520" and the replacement turns it back, so both spellings end
// alike.
test.each([
  ['the app’s browser', 'https://a.example/b c', true, all, { address: 'https://a.example/b%20c', in: 'app' }],
  ['what is escaped already', 'https://a.example/b%20c', true, all, { address: 'https://a.example/b%20c', in: 'app' }],
  ['a meeting', 'https://MEET.example/1', true, all, { address: 'https://MEET.example/1', in: 'system' }],
  [
    'a document on a phone',
    'https://a.example/x&y.pdf',
    true,
    all,
    { address: 'https://viewer.example/?url=https%3A%2F%2Fa.example%2Fx%26y.pdf', in: 'app' },
  ],
  [
    'a document on the web',
    'https://a.example/x.pdf',
    false,
    all,
    { address: 'https://a.example/x.pdf', in: 'window' },
  ],
  ['a number to dial', 'tel:5550123', true, all, { address: 'tel:5550123', in: 'system' }],
  ['the page’s own', '#', true, all, undefined],
  ['the application’s own', '/clsHome', false, all, undefined],
  ['whatever a screen leaves to the page', 'https://a.example', false, { leave: [], leaveOnWeb: 'all' }, undefined],
] as [string, string, boolean, LinkOptions, unknown][])('%s', (_, address, phone, options, opening) => {
  expect(openingOf(address, options, phone, settings)).toEqual(opening)
})

// Any address includes an empty text, so without the check for a domain each link would open in
// "system".
test('no meeting service set means that no link is a meeting', () => {
  expect(openingOf('https://a.example', all, true, { ...settings, videoMeetingDomain: '' })?.in).toBe('app')
})
