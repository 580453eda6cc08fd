import { SlidersHorizontal } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { lookOf } from '../../../contract/fields.ts'
import { SchemasschoolForm, type School } from '../../../contract/setup/school.ts'
import type { FormLook } from '../../kit/form/shown.ts'
import { Tabs } from '../../kit/Tabs.tsx'
import { type Options, optionGroups } from './optionGroups.ts'
import { SchoolFields, SchoolPage } from './SchoolPage.tsx'

/** The school's switches, permissions and keys. */
export default function SchoolOptions() {
  return (
    <SchoolPage title="School Options" icon={SlidersHorizontal}>
      {of => (
        <Tabs
          tabs={Object.entries(optionGroups).map(([tab, groups]) => [
            tab,
            () => <OptionForm key={tab} of={of} groups={groups} />,
          ])}
        />
      )}
    </SchoolPage>
  )
}

const namesIn = (options: Options) => Object.keys(options) as (keyof Options)[]

function lookFor(name: keyof Options, label: string | true | undefined): FormLook {
  const isSwitch = lookOf(SchemasschoolForm.entries[name]).input === 'radio'
  return { ...(typeof label === 'string' && { label }), ...(isSwitch && { input: 'yesno' }) }
}

function OptionForm({ of, groups }: { of: School; groups: Record<string, Options> }) {
  // These two are on until they are switched off; all others are off until they are switched on.
  const shown = useMemo(() => ({ optSklNewsletter: true, optSklDemography: true, ...of }), [of])
  const all: Options = Object.assign({}, ...Object.values(groups))
  return (
    <SchoolFields
      of={shown}
      fields={Object.fromEntries(Object.entries(groups).map(([title, options]) => [title, namesIn(options)]))}
      looks={Object.fromEntries(namesIn(all).map(name => [name, lookFor(name, all[name])]))}
      refuse={({ currYear }) =>
        /^\d{4}$/.test(currYear) ? undefined : { currYear: 'The year must have four digits!' }
      }
    />
  )
}
