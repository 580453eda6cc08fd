import { resolve } from 'node:path'

const number = (name: string, otherwise: number) => {
  const value = Number(process.env[name] ?? otherwise)
  if (!Number.isInteger(value) || value < 0) throw new Error(`${name} has to be a whole number.`)
  return value
}

export const settings = {
  /** Where the server listens. Only this machine reaches it unless told otherwise. */
  host: process.env.ORBILANE_HOST ?? '127.0.0.1',
  port: number('ORBILANE_PORT', 3000),
  /** The address in mails; taken from host and port when missing. */
  address: process.env.ORBILANE_ADDRESS,
  /** Records, uploaded files and the outbox. Delete the folder for a fresh sample school. */
  data: resolve(process.env.ORBILANE_DATA ?? 'data'),
  /** Seals the schools' keys with other services on the disk. Without one, a key is made and kept in the data folder. */
  sealKey: process.env.ORBILANE_SEAL_KEY,
  /** The built application that it serves. */
  app: resolve(process.env.ORBILANE_APP ?? 'dist'),
  /** The password of all sample sign-ins. */
  password: process.env.ORBILANE_PASSWORD ?? 'orbilane',
  /** How many students the sample school has. */
  students: number('ORBILANE_STUDENTS', 300),
  /** Where questions to the support team go. */
  supportMail: process.env.ORBILANE_SUPPORT_MAIL ?? 'support@orbilane.example',
  /** How often the stand-in for the drivers' phones reports; 0 for never. */
  phoneSeconds: number('ORBILANE_PHONE_SECONDS', 10),
  /** The key of the vendor's web map; without one, all maps are drawn of tiles. */
  mapsKey: process.env.ORBILANE_MAPS_KEY ?? '',
}

export const address = () => settings.address ?? `http://${settings.host}:${settings.port}`
