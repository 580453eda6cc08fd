import type { Cache } from '../../contract/collections.ts'

/** Fields that never leave the server, whoever asks. */
export const secrets: Partial<Record<Cache, readonly string[]>> = {
  School: ['pcloudkey', 'telegramkey', 'tapikey', 'smspwd'],
  SchoolInt: ['password', 'key', 'apikey'],
  Users: ['services', 'registered_emails'],
}
