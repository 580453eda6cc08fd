/** What the page tells the application before it starts. */
export interface Config {
  release: string
  /** The source version of the build. */
  commit: string
  /** Address of the service: for absolute addresses, and for the live connection. Empty: where the page came from. */
  rootAddress: string
  liveAddress: string
  applicationId: string
  environment: string
  proxyPort?: number
  /** Domain of the picture service whose addresses can ask for a small copy. */
  imageCdnDomain: string
  /** An online viewer for documents that a phone can't show by itself; the document's address is appended. */
  documentViewerAddress: string
  /** Links to this video-meeting service open in the system browser. */
  videoMeetingDomain: string
  /** Sender id of the push service on Android. Without one, the phone asks for no push messages. */
  pushSenderId: string
  /** Where the pictures of the tile maps come from, and the mention that their makers ask for. */
  mapTiles: string
  mapTilesBy: string
  /** Where a map opens that has nothing to show: latitude, longitude. */
  defaultMapCentre: string
  /** Where people write who need help with the application, and where they read about it; there may be no such site. */
  supportMailAddress: string
  helpSiteAddress: string
  /** Where schools read more about the product; there may be no such site either. */
  productInfoAddress: string
  /** Of the mail addresses that are offered for a student's or a parent's new account. */
  classIdMailDomain: string
  /** The script of the payment gateway's checkout. Empty: the local server's trial gateway. */
  checkoutScript: string
  /** The folder of the pictures that show how to measure. Empty: they are drawn. */
  measurePictures: string
  /** This account can mark its messages as tests. */
  testAccountUserName: string
}

/** An Android emulator reaches the computer that it runs on under an address of its own. */
function forDevice(config: Config, userAgent: string): Config {
  if (!/android/i.test(userAgent) || config.proxyPort) return config
  const reachable = (address: string) => address.replace(/localhost/i, '10.0.2.2')
  return { ...config, rootAddress: reachable(config.rootAddress), liveAddress: reachable(config.liveAddress) }
}

const stored = (globalThis as { orbilaneConfig?: string }).orbilaneConfig
export const config = forDevice(
  JSON.parse(decodeURIComponent(stored ?? '%7B%7D')) as Config,
  globalThis.navigator?.userAgent ?? '',
)

/** The service's address, with "/" at its end. */
export const rootAddress = () => `${(config.rootAddress || globalThis.location?.origin || '').replace(/\/$/, '')}/`
