import { SlidersHorizontal } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { lookOf } from '../../../contract/fields.ts'
import { onFromTheStart } from '../../../contract/setup/features.ts'
import { SchemasschoolForm, type School } from '../../../contract/setup/school.ts'
import { ownSite } from '../../core/school/ownSite.ts'
import type { FormLook } from '../../kit/form/shown.ts'
import { Tabs } from '../../kit/Tabs.tsx'
import { type Options, optionGroups } from './optionGroups.ts'
import { SchoolFields, SchoolPage } from './SchoolPage.tsx'

/** The school's switches, permissions and keys. */
export default function SchoolOptions() {
  return (
    <SchoolPage title="School Options" icon={SlidersHorizontal}>
      {of => <OptionForm of={of} />}
    </SchoolPage>
  )
}

const namesIn = (options: Options) => Object.keys(options) as (keyof Options)[]

function lookFor(name: keyof Options, label: string | true | undefined): FormLook {
  const isSwitch = lookOf(SchemasschoolForm.entries[name]).input === 'radio'
  return { ...(typeof label === 'string' && { label }), ...(isSwitch && { input: 'yesno' }) }
}

const groups: Record<string, Options> = Object.assign({}, ...Object.values(optionGroups))
const all: Options = Object.assign({}, ...Object.values(groups))

function OptionForm({ of }: { of: School }) {
  const shown = useMemo(() => ({ ...onFromTheStart, ...of }), [of])
  return (
    <SchoolFields
      of={shown}
      fields={Object.fromEntries(Object.entries(groups).map(([title, options]) => [title, namesIn(options)]))}
      looks={Object.fromEntries(namesIn(all).map(name => [name, lookFor(name, all[name])]))}
      arrange={part => (
        <Tabs tabs={Object.entries(optionGroups).map(([tab, groups]) => [tab, () => Object.keys(groups).map(part)])} />
      )}
      refuse={({ currYear, ...site }) => {
        if (!/^\d{4}$/.test(currYear)) return { currYear: 'The year must have four digits!' }
        if (site.ownUrl && !ownSite(site)) return { ownUrlLink: 'Enter the address of the website.' }
      }}
    />
  )
}
