/*
 * Pins how tableOf chooses a translation, by the English text and with an entry for key and text
 * going first, and that the parts of the English table share no key.
 */
import { expect, test } from 'vitest'
import { english, parts } from '../../contract/texts/index.ts'
import { languages, tableOf, translationsOf } from './tables.ts'

test('no key stands in two parts of the English table', () => {
  const keys = parts.flatMap(part => Object.keys(part))
  expect(keys.filter((key, place) => keys.indexOf(key) !== place)).toEqual([])
})

test('a translation follows the English text, not the key', () => {
  const translations = { Close: '閉じる', Open: '開く', 'shop_1: Open': '営業中' }
  expect(tableOf({ door_1: 'Open', shop_1: 'Open' }, translations)).toEqual({ door_1: '開く', shop_1: '営業中' })
  expect(tableOf({ door_1: 'Ajar', shop_1: 'Close' }, translations)).toEqual({ shop_1: '閉じる' })
})

// The set has three members only when both texts are translated and differ: a missing one is
// undefined and falls together with the third.
test.each(languages)('%s tells eyesight from what a school aims at', async code => {
  const { MedicalShow1_7: eyesight, skl1_1: aim } = tableOf(english, await translationsOf(code))
  expect(new Set([eyesight, aim, undefined]).size).toBe(3)
})
