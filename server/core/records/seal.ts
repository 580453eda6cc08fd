/*
 * Encrypts the secret fields of a record on its way to the disk and decrypts them when the store
 * loads it, so memory holds them in plain form. Which fields are secret is worked out once for
 * each cache from the schemas of its kinds. A `Seal` holds the key and turns whole records, by way
 * of two functions that work on single values with any key of 32 bytes.
 */
import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { type Cache, collections, type Doc } from '../../../contract/collections.ts'
import { lookOf } from '../../../contract/fields.ts'
import { kindsIn } from '../../../contract/kinds.ts'
import { settings } from '../../settings.ts'

const cipher = 'aes-256-gcm'
/**
 * Sealed bytes are nonce, content, tag: 5 bytes of text become 12 + 5 + 16 = 33. Other sizes would
 * make what is already stored unreadable.
 */
const nonceBytes = 12
const tagBytes = 16

/**
 * A name that is secret in one kind counts for all records of the cache.
 */
const secretsIn = (cache: Cache) =>
  kindsIn(cache)
    .flatMap(kind => Object.entries(kind.schema?.entries ?? {}))
    .flatMap(([name, field]) => (lookOf(field).secret ? name : []))

const secrets = new Map((Object.keys(collections) as Cache[]).map(cache => [cache, secretsIn(cache)]))

/** A school's keys with other services can't be hashed, since those services want them back. On the disk they are sealed. */
export class Seal {
  readonly #key: Buffer

  /**
   * Hashing gives the 32 bytes that the cipher needs, whatever the length of the text. The file is
   * read or made only when the settings hold no key.
   */
  constructor(folder: string) {
    this.#key = createHash('sha256')
      .update(settings.sealKey || keyKeptIn(folder))
      .digest()
  }

  closed = (cache: Cache, record: Doc) =>
    withSecrets(cache, record, value => (typeof value === 'string' ? closed(this.#key, value) : value))

  /**
   * Bytes mark a sealed value; anything else passes as it is.
   */
  opened = (cache: Cache, record: Doc) =>
    withSecrets(cache, record, value => (value instanceof Uint8Array ? this.#open(value) : value))

  #open(bytes: Uint8Array) {
    try {
      return opened(this.#key, bytes).toString()
    } catch {
      throw new Error('The records were sealed with another key. Give the ORBILANE_SEAL_KEY or seal.key that they had.')
    }
  }
}

/** Seals something with a key of 32 bytes. */
export function closed(key: Buffer, content: string | Buffer) {
  // GCM must not meet the same nonce twice under one key.
  const nonce = randomBytes(nonceBytes)
  const closing = createCipheriv(cipher, key, nonce)
  return Buffer.concat([nonce, closing.update(content), closing.final(), closing.getAuthTag()])
}

/** Throws when it was sealed with another key. */
export function opened(key: Buffer, bytes: Uint8Array) {
  const opening = createDecipheriv(cipher, key, bytes.subarray(0, nonceBytes))
  opening.setAuthTag(bytes.subarray(-tagBytes))
  // `final` checks the tag and throws if it doesn't fit.
  return Buffer.concat([opening.update(bytes.subarray(nonceBytes, -tagBytes)), opening.final()])
}

/**
 * Gives a copy if there is something to turn, otherwise the record itself.
 */
function withSecrets(cache: Cache, record: Doc, turn: (value: unknown) => unknown): Doc {
  const held = secrets.get(cache)!.filter(name => name in record)
  return held.length
    ? { ...record, ...Object.fromEntries(held.map(name => [name, turn(Reflect.get(record, name))])) }
    : record
}

function keyKeptIn(folder: string) {
  const file = join(folder, 'seal.key')
  const kept = existsSync(file) && readFileSync(file, 'utf8').trim()
  // A full disk leaves it empty.
  if (kept) return kept
  const key = randomBytes(32).toString('hex')
  // Flushed, so that the key is on disk before any record is sealed with it.
  writeFileSync(file, key, { mode: 0o600, flush: true })
  return key
}
