const youtube = 'https://www.youtube.com/embed/'
const vimeo = 'https://player.vimeo.com/video/'

/** What the addresses of videos look like on the sites whose players may stand in a text. */
const known: [address: RegExp, player: string][] = [
  [/^(?:www\.)?youtube(?:-nocookie)?\.com\/embed\/([\w-]+(?:\?[\w&=;%.-]*)?)$/i, youtube],
  [/^(?:www\.|m\.)?youtube\.com\/(?:watch\?(?:[^#]*&)?v=|shorts\/|live\/)([\w-]+)/i, youtube],
  [/^youtu\.be\/([\w-]+)/i, youtube],
  [/^player\.vimeo\.com\/video\/(\d+(?:\?[\w&=;%.-]*)?)$/i, vimeo],
  [/^(?:www\.)?vimeo\.com\/(\d+)/i, vimeo],
]

/** Where the site's own player shows this video; nothing for addresses of other sites. */
export function frameOf(address: string): string | undefined {
  const rest = address.trim().replace(/^(?:https?:)?\/\//i, '')
  for (const [form, player] of known) {
    const video = rest.match(form)?.[1]
    if (video) return player + video
  }
  return undefined
}
