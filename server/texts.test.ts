/*
 * Compares tables of texts with the English one: a key that English lacks, or a text of nothing
 * but blanks, is listed in the failure.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { texts as english } from '../client/core/texts/english.ts'

const folder = new URL('./texts/', import.meta.url)

test.each(readdirSync(folder))('%s has only texts that exist in English, and none empty', file => {
  const table: Record<string, string> = JSON.parse(readFileSync(new URL(file, folder), 'utf8'))
  const wrong = Object.entries(table).filter(([key, text]) => !(key in english) || !text.trim())
  expect(wrong).toEqual([])
})
