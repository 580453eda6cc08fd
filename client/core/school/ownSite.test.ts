/*
 * Tries each link with `ownUrl` on and off, since a usable address counts only while the switch is
 * on; "//elsewhere.example" fails because a word character must follow the first slash.
 */
import { expect, test } from 'vitest'
import { ownSite } from './ownSite.ts'

test.each([
  ['https://school.example/about us', 'https://school.example/about%20us'],
  ['www.school.example', 'https://www.school.example'],
  ['/d/OWN', '/d/OWN'],
  ['', undefined],
  ['//elsewhere.example', undefined],
  ['to come', undefined],
])('the website “%s” is at %s', (ownUrlLink, address) => {
  expect(ownSite({ ownUrl: true, ownUrlLink })).toBe(address)
  expect(ownSite({ ownUrl: false, ownUrlLink })).toBeUndefined()
})
