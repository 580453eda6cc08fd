/*
 * Makes pages that list a school's tags for one kind of person. `tagList` returns a component that
 * asks for the tags once and narrows them on the client, so the switch between active and all tags
 * needs no new question to the service.
 */
import { useSignal } from '@preact/signals'
import { Nfc } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import type { PersonKind } from '../../../contract/people/person.ts'
import type { IdTag } from '../../../contract/people/tags.ts'
import { state } from '../../core/person/state.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Page } from '../../kit/Page.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'
import { Missing } from '../../kit/states.tsx'

/**
 * The update time is drawn through `ldatet`; the other columns show the field as it stands.
 */
const columns: Column<IdTag>[] = [
  ['Id', 'id'],
  ['Name', 'idName'],
  ['Tag Id', 'macId'],
  ['Valid From', 'sDt'],
  ['Valid To', 'eDt'],
  ['Active', 'active'],
  ['Updated At', 'upDt', { draw: tag => ldatet(tag.upDt), width: 190 }],
]

export const tagList = (of: PersonKind) =>
  function TagList() {
    const tags = useAnswer('tagList', state.school, of)
    const all = useSignal(false)
    // Only the exact value 'Y' counts as active. Reading both signals here, during render, also
    // makes the page redraw when either changes. Until an answer arrives the list is empty.
    const shown = useMemo(
      () => tags.value?.filter(tag => all.value || tag.active === 'Y') ?? [],
      [tags.value, all.value],
    )
    // The test is on the whole answer, not on `shown`: a school with only inactive tags gets an
    // empty table, not the notice.
    return (
      <Page title={`List ${of} Tags`} icon={Nfc} wide>
        <label class="flex min-h-10 cursor-pointer items-center gap-3 justify-self-start">
          Only Active
          <input
            type="checkbox"
            class="toggle toggle-primary"
            aria-label="All"
            checked={all.value}
            onChange={() => {
              all.value = !all.value
            }}
          />
          All
        </label>
        {tags.value?.length ? (
          <ReportTable columns={columns} rows={shown} />
        ) : (
          <Missing of={tags}>No Data .....</Missing>
        )}
      </Page>
    )
  }
