/*
 * Draws a search page for classes or for groups, with a switch for inactive ones. The caller gives
 * the title, icon and placeholder. SearchList looks in ClassIndex and calls the function below for
 * each result, which becomes a link to the home of that class. An inactive one is greyed and
 * carries a badge.
 */
import type { LucideIcon } from 'lucide-preact'
import { linkTo } from '../core/navigation/addresses.ts'
import { headingOf } from '../core/school/classInContext.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { Badge } from '../kit/Badge.tsx'
import { Page } from '../kit/Page.tsx'
import { FirstStep, InactiveSwitch, SearchList } from '../kit/SearchList.tsx'

interface Props {
  title: string
  icon: LucideIcon
  /**
   * This one value steers three things that must agree: the subscription, the type that is
   * searched, and the word in the first step, "classes" for Main and "groups" for Other.
   */
  kind: 'Main' | 'Other'
  placeholder: string
}

/** Finds any of the school's main classes, or any of its other groups. */
export function ClassFinder({ title, icon, kind, placeholder }: Props) {
  const asked = useSubscription('classes1Admin', kind, true)
  return (
    <Page title={title} icon={icon} actions={<InactiveSwitch />} wide>
      <SearchList
        index="ClassIndex"
        typeOfClass={kind}
        letters={2}
        empty="No results found"
        first={<FirstStep of={kind === 'Main' ? 'classes' : 'groups'} href="/classupdate" />}
        placeholder={placeholder}
        asked={asked}
      >
        {of => (
          <a
            class={`card-box wrap-anywhere grid content-start gap-1 hover:border-primary ${of.status ? '' : 'bg-base-300'}`}
            href={linkTo('/clsHome/:id', of._id)}
          >
            <span class="flex items-center gap-2">
              <b class="font-semibold">{headingOf(of)}</b> {of.year} {!of.status && <Badge>Inactive</Badge>}
            </span>
            <span class="text-base-content/70 text-sm">{of.classDescription}</span>
          </a>
        )}
      </SearchList>
    </Page>
  )
}
