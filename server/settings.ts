import { resolve } from 'node:path'

/** One that is set to nothing is not set. */
const text = (name: string, otherwise = '') => process.env[`ORBILANE_${name}`] || otherwise

const number = (name: string, otherwise: number) => {
  const value = Number(text(name) || otherwise)
  if (!Number.isInteger(value) || value < 0) throw new Error(`ORBILANE_${name} has to be a whole number.`)
  return value
}

export const settings = {
  /** Where the server listens. Only this machine reaches it unless told otherwise. */
  host: text('HOST', '127.0.0.1'),
  port: number('PORT', 3000),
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

export const address = () => settings.address || `http://${settings.host}:${settings.port}`
