import { rootAddress } from '../config.ts'
import { textOf, toast } from '../notices.ts'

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

/** In the phone shell: saves a file in the phone's own folder for downloads, and says how it went. */
export async function download(address: string) {
  try {
    const url = new URL(address, rootAddress())
    const [{ Capacitor }, { Directory, Filesystem }, { FileTransfer }] = await Promise.all([
      import('@capacitor/core'),
      import('@capacitor/filesystem'),
      import('@capacitor/file-transfer'),
    ])
    const { publicStorage } = await Filesystem.requestPermissions()
    if (publicStorage !== 'granted') throw new Error('Storing permission is not turned on')
    const folder = Capacitor.getPlatform() === 'android' ? 'Download/' : ''
    const file = await Filesystem.getUri({ directory: Directory.ExternalStorage, path: folder + fileNameOf(url) })
    await FileTransfer.downloadFile({ url: url.href, path: file.uri })
    toast.info(`Download finished for ${file.uri} stored in Download folder`)
  } catch (error) {
    toast.error(`Download error ${textOf(error)}`)
  }
}
