import { may, type Role, type Who } from './access.ts'

/**
 * The ways that files take to storage, by name: what each lets through, and from whom. The client asks `problemWith`
 * before it sends anything, the service before it takes anything.
 */

interface Channel {
  /** Any file when missing. */
  only?: Kind
  /** The greatest size in bytes. */
  size: number
  /** Whoever is signed in, when missing. */
  who?: Who
}

interface Kind {
  named: string
  types: readonly string[]
}

const pictures: Kind = {
  named: 'PNG, JPEG and GIF pictures',
  types: ['image/png', 'image/jpeg', 'image/jpg', 'image/gif'],
}
const recordings: Kind = {
  named: 'MP3 and WAV recordings',
  // Most browsers call an MP3 "audio/mpeg".
  types: ['audio/mp3', 'audio/x-mp3', 'audio/mpeg', 'audio/wav', 'audio/x-wav'],
}
const MB = 1024 * 1024

const channels = {
  myFileUploads: { only: pictures, size: 10 * MB },
  avatarLoad: { size: 2 * MB },
  otherLoad: { size: 50 * MB },
  // Applicants have no account yet.
  otherLoadAdm: { size: 10 * MB, who: 'anyone' },
  imageLoadL: { only: pictures, size: 10 * MB },
  imageLoadM: { only: pictures, size: 5 * MB },
  imageLoadS: { only: pictures, size: 1 * MB },
  resLoad: { size: 50 * MB },
  videoLoad: { size: 50 * MB },
  cameraLoad: { size: 2 * MB },
  audioLoad: { only: recordings, size: 2 * MB },
  medLoad: { size: 50 * MB },
} satisfies Record<string, Channel>

export type Directive = keyof typeof channels
export const directives: Record<Directive, Channel> = channels

export const mayUpload = (roles: readonly Role[] | undefined, directive: Directive) =>
  may(roles, directives[directive].who ?? 'signedIn')

/** Says to people why the file can't go this way; nothing when it can. */
export function problemWith({ name, type, size }: Pick<File, 'name' | 'type' | 'size'>, directive: Directive) {
  const { only, size: most } = directives[directive]
  if (only && !only.types.includes(type)) return `${name} can’t be loaded here, only ${only.named}.`
  if (size > most) return `${name} is too large: at most ${sizeText(most)} can be loaded here.`
  if (!size) return `${name} is empty.`
}

/** 1536: "1.5 kB". What is more than a limit never reads like the limit. */
export function sizeText(bytes: number) {
  const [unit, name] = bytes < MB ? [1024, 'kB'] : [MB, 'MB']
  return `${Math.ceil((bytes / unit) * 10) / 10} ${name}`
}

/** The file's name as its address ends with it. */
export function nameIn(address: string): string {
  const name = address.split(/[?#]/)[0]!.split('/').pop()!
  try {
    return decodeURIComponent(name)
  } catch {
    return name
  }
}

/** A name that nothing else has, and any phone can store: "photo-2.jpg". */
export function freeName(name: string, taken: ReadonlySet<string>) {
  const [, start, end] = name.match(/^(.*?)(\.[^.]*)?$/s)!
  let free = name
  for (let count = 2; taken.has(free); count++) free = `${start}-${count}${end ?? ''}`
  return free
}
