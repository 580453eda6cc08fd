/** Something to look at or to listen to, by its address. */
export interface Media {
  src: string
  title?: string
}

const tube = (id: string) => `https://www.youtube-nocookie.com/embed/${id}`

const sites: { host: RegExp; id: RegExp; frame: (id: string, key?: string) => string }[] = [
  {
    host: /^(www\.|m\.)?youtube(-nocookie)?\.com$/,
    id: /^\/(?:watch.*[?&]v=|embed\/|shorts\/|live\/)([\w-]{11})(?![\w-])/,
    frame: tube,
  },
  {
    host: /^youtu\.be$/,
    id: /^\/([\w-]{11})(?![\w-])/,
    frame: tube,
  },
  {
    host: /^(www\.|player\.)?vimeo\.com$/,
    // A video that is not public has a key beside its number.
    id: /^\/(?:video\/)?(\d+)(?:\/(\w+)|\?(?:.*&)?h=(\w+))?/,
    frame: (id, key) => `https://player.vimeo.com/video/${id}${key ? `?h=${key}` : ''}`,
  },
]

/** The player of a known video site for the address of a video there. No other site gets a frame within our pages. */
export function frameOf(address: string): string | undefined {
  if (!URL.canParse(address)) return undefined
  const { protocol, hostname, pathname, search } = new URL(address)
  if (!/^https?:$/.test(protocol)) return undefined
  for (const { host, id, frame } of sites) {
    const found = host.test(hostname) && (pathname + search).match(id)
    if (found) return frame(found[1]!, found[2] ?? found[3])
  }
}

const endings = { picture: /\.(png|jpe?g|gif|webp)$/i, video: /\.(mp4|webm|mov|m4v)$/i, sound: /\.(mp3|wav|m4a|ogg)$/i }

/** What an address leads to, as far as its end tells. */
export function kindOf(address: string): keyof typeof endings | 'site' | 'other' {
  if (frameOf(address)) return 'site'
  const [path] = address.split(/[?#]/)
  const [kind] = Object.entries(endings).find(([, ending]) => ending.test(path!)) ?? []
  return (kind as keyof typeof endings) ?? 'other'
}
