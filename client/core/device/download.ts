import { freeName } from '../../../contract/files.ts'
import { rootAddress } from '../service/config.ts'
import { sentences, textOf, toast } from '../work/notices.ts'

/** The file's name from its address, as any phone can store it. */
export function fileNameOf(address: URL): string {
  let name = address.pathname.split('/').pop()!
  try {
    name = decodeURIComponent(name)
  } catch {
    // A name that isn't well encoded stays as it is.
  }
  return name.replace(/[^\p{L}\p{M}\p{N}.-]+/gu, '_') || 'file'
}

/** Names of files that may still be on their way. */
const taken = new Set<string>()

/** In the phone's own folder for downloads, once the phone allows it. Nothing there is replaced. */
async function targetFor(name: string) {
  const [{ Capacitor }, { Directory, Filesystem }] = await Promise.all([
    import('@capacitor/core'),
    import('@capacitor/filesystem'),
  ])
  const { publicStorage } = await Filesystem.requestPermissions()
  if (publicStorage !== 'granted') throw new Error('Storing permission is not turned on')
  const folder = Capacitor.getPlatform() === 'android' ? 'Download/' : ''
  const directory = Directory.ExternalStorage
  const { files } = await Filesystem.readdir({ directory, path: folder }).catch(() => ({ files: [] }))
  const free = freeName(name, new Set([...taken, ...files.map(each => each.name)]))
  taken.add(free)
  return { Filesystem, target: { directory, path: folder + free } }
}

/** Says how storing a file went. */
async function told(store: () => Promise<{ uri: string }>) {
  try {
    const { uri } = await store()
    toast.info(`Download finished for ${uri} stored in Download folder`)
  } catch (error) {
    toast.error(sentences('Download error', textOf(error)))
  }
}

/** In the phone shell: saves the file at an address. */
export const download = (address: string) =>
  told(async () => {
    const url = new URL(address, rootAddress())
    const { Filesystem, target } = await targetFor(fileNameOf(url))
    const { FileTransfer } = await import('@capacitor/file-transfer')
    const file = await Filesystem.getUri(target)
    await FileTransfer.downloadFile({ url: url.href, path: file.uri })
    return file
  })

/** In the phone shell: saves what the application made itself. */
export const storeFile = (name: string, content: Blob) =>
  told(async () => {
    const { Filesystem, target } = await targetFor(name)
    return Filesystem.writeFile({ ...target, data: await base64Of(content), recursive: true })
  })

const base64Of = (content: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).split(',')[1]!)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
