/*
 * Checks that emptied variables give the same settings and mail address as missing ones.
 */
import { expect, it, vi } from 'vitest'

it('takes a setting that is emptied for one that isn’t set: an empty host would open the school to the network', async () => {
  const read = async (value: string | undefined) => {
    for (const name of ['HOST', 'PORT', 'DATA', 'APP', 'PASSWORD', 'STUDENTS', 'ADDRESS'])
      vi.stubEnv(`ORBILANE_${name}`, value)
    // The settings are read once, on import, so each reading needs the module afresh.
    vi.resetModules()
    const { settings, address } = await import('./settings.ts')
    return { ...settings, mailsLeadTo: address() }
  }
  const unset = await read(undefined)
  expect(unset.host).toBe('127.0.0.1')
  expect(await read('')).toEqual(unset)
})
