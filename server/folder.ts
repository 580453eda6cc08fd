import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { FeeTemplates } from '../contract/fees/kinds.ts'
import { Store } from './core/records/store.ts'
import { itself } from './core/rights/access.ts'
import type { Rulebook } from './core/rights/rules.ts'
import { filesFolder } from './core/wire/files.ts'
import { fillSample } from './sample/fill.ts'
import { giveUp, settings } from './settings.ts'

/** Opens the data folder, with the sample school in a new one. One that can't be used is left as it is, and ends the start. */
export async function openFolder(rules: Rulebook): Promise<Store> {
  const { data } = settings
  const refuse = (why: string) => giveUp(`ORBILANE_DATA: the folder ${data} can’t be used. ${why}`)
  const store = opened(rules, refuse)
  if (!store.empty) {
    if (isOfEarlierBuild(store)) return refuse(earlier)
    if (process.env.ORBILANE_PASSWORD || process.env.ORBILANE_STUDENTS) console.log(`\n${data}: ${made}`)
    return store
  }
  if (hasTraces()) return refuse(noRecords)
  await fillSample(store)
  return store
}

const earlier =
  'Its records are of an early build, and this one doesn’t read them. Name another folder, or delete this one for a fresh school.'
const made =
  'this school was made earlier. ORBILANE_PASSWORD and ORBILANE_STUDENTS are for a fresh one, which comes when the folder is deleted.'
const noRecords =
  'It holds files or mails of a school, but no records. Put its folder “records” back, or delete all of it for a fresh school.'

function opened(rules: Rulebook, refuse: (why: string) => never) {
  try {
    mkdirSync(filesFolder(), { recursive: true })
    return new Store(settings.data, itself(rules), error => {
      console.error('The disk did not take a change. The server ends, to start again with what is kept.', error)
      process.exit(1)
    })
  } catch (error) {
    return refuse((error as Error).message)
  }
}

/** What it asked in fees didn't say for which school year. No form or sheet has let that pass since. */
const isOfEarlierBuild = (store: Store) =>
  store.find(FeeTemplates).some(({ feeObj }) => feeObj.some(item => !item.year))

/** The sample's own files may be all that a first start had laid there before it was ended. */
const hasTraces = () =>
  existsSync(join(settings.data, 'outbox')) || readdirSync(filesFolder()).some(name => !name.startsWith('sample-'))
