import { networkInterfaces } from 'node:os'
import { resolve } from 'node:path'

/** One that is set to nothing is not set. */
const text = (name: string, otherwise = '') => process.env[`ORBILANE_${name}`] || otherwise

/** Ends a start that can't go well, with a sentence for whoever starts the server. */
export function giveUp(sentence: string): never {
  console.error(`\n${sentence}\n`)
  process.exit(1)
}

function number(name: string, otherwise: number, least = 0, most = Infinity) {
  const value = Number(text(name) || otherwise)
  if (Number.isInteger(value) && value >= least && value <= most) return value
  const bounds = most < Infinity ? ` from ${least} to ${most}` : ''
  return giveUp(`ORBILANE_${name} has to be a whole number${bounds}, not “${text(name)}”.`)
}

export const settings = {
  /** Where the server listens. Only this machine reaches it unless told otherwise. */
  host: text('HOST', '127.0.0.1'),
  port: number('PORT', 3000, 1, 65_535),
  /** The address in mails; taken from host and port when missing. */
  address: text('ADDRESS'),
  /** Records, uploaded files and the outbox. Delete the folder for a fresh sample school. */
  data: resolve(text('DATA', 'data')),
  /** Seals the schools' keys with other services on the disk. Without one, a key is made and kept in the data folder. */
  sealKey: text('SEAL_KEY'),
  /** The built application that it serves. */
  app: resolve(text('APP', 'dist')),
  /** The password of all sample sign-ins. */
  password: text('PASSWORD', 'orbilane'),
  /** How many students the sample school has. */
  students: number('STUDENTS', 300),
  /** Where questions to the support team go. */
  supportMail: text('SUPPORT_MAIL', 'support@orbilane.example'),
  /** How often the stand-in for the drivers' phones reports; 0 for never. */
  phoneSeconds: number('PHONE_SECONDS', 10),
  /** The key of the vendor's web map; without one, all maps are drawn of tiles. */
  mapsKey: text('MAPS_KEY'),
}

/** Where the server listens at all addresses of the machine, others reach it by the one that the network knows. */
function reachable(host: string) {
  if (host !== '0.0.0.0' && host !== '::') return host
  const known = Object.values(networkInterfaces()).flatMap(each => each ?? [])
  return known.find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? '127.0.0.1'
}

export function address() {
  const host = reachable(settings.host)
  return settings.address || `http://${host.includes(':') ? `[${host}]` : host}:${settings.port}`
}
