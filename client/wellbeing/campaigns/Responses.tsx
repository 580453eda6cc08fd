/*
 * Reports who has responded to a campaign, from the target list that the campaign itself carries.
 * Respondents lists people singly, while Responses counts them by type and group and opens a
 * dialog with the names behind a count. The counts are worked out here from each target's done
 * mark, so they are as recent as that list. The Refresh button in both headings asks the server to
 * bring it up to date.
 */
import { useSignal } from '@preact/signals'
import { RefreshCw } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { type CampaignMain, type CampaignTarget, targetTypes } from '../../../contract/wellbeing/campaign.ts'
import { toPercent } from '../../core/school/helpers.ts'
import { call } from '../../core/service/connection.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { Dialog } from '../../kit/Dialog.tsx'
import { CloseButton } from '../../kit/DialogButton.tsx'
import { Card } from '../../kit/Page.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'
import { NoData } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { groupsOf } from './rates.ts'

type Props = { of: CampaignMain }
type Group = ReturnType<typeof groupsOf>[number]

const columns: Column<CampaignTarget>[] = [
  ['Id', '_id'],
  ['Name', 'name'],
  ['Group', 'classDescription'],
  ['Status', target => (target.done ? 'Done' : 'Not done')],
  ['Date', 'doneDt', { as: 'written', width: 100 }],
]

/**
 * The call names both school and campaign. Its result isn't used here, so new figures have to
 * arrive through the campaign passed in.
 */
const Heading = ({ of, children }: Props & { children: string }) => (
  <header class="flex items-center justify-between gap-2">
    <h2 class="font-bold">{children}</h2>
    <ActionButton
      label="Refresh"
      icon={RefreshCw}
      look="soft"
      run={() => call('campaignrefresh', { school: of.schoolId, mid: of._id })}
      toast
      wait="Please be patient and wait for confirmation message..may take some time"
      done={['Success', 'Refresh Complete...']}
      failed={['Error', 'Ooops! ..met with an error ']}
    />
  </header>
)

const listTitles = { student: 'Student List', parent: 'Parent List', staff: 'Staff List' }

/** Everybody whom the campaign asks, and whether they have responded. */
export function Respondents({ of }: Props) {
  // The campaign's target is a key such as student, and targetTypes turns it into the type that
  // the list entries carry. Entries of other types are left out, and the rows are built anew only
  // for another campaign object.
  const rows = useMemo(() => of.targetList?.filter(each => each.type === targetTypes[of.target]) ?? [], [of])
  return (
    <>
      <Heading of={of}>{listTitles[of.target]}</Heading>
      <ReportTable columns={columns} rows={rows} />
    </>
  )
}

/** How many have responded, in all and in each group. */
export function Responses({ of }: Props) {
  const { targetList = [] } = of
  return (
    <>
      <Heading of={of}>Response Status</Heading>
      {Object.values(targetTypes).map(type => {
        // All types are tried, not just the one in the campaign's target, and a type without
        // entries gets no card.
        const targets = targetList.filter(each => each.type === type)
        return targets.length > 0 && <Rates key={type} title={`${type} Response`} targets={targets} />
      })}
      {!targetList.length && <NoData>The campaign asks nobody</NoData>}
    </>
  )
}

/**
 * The single test for having responded, used for the count, the percentage and the list of names.
 */
const doneIn = ({ targets }: Group) => targets.filter(each => each.done)

function Rates({ title, targets }: { title: string; targets: CampaignTarget[] }) {
  // Holds the group object itself rather than its name, so the dialog shows the targets that the
  // group had when it was opened.
  const opened = useSignal<Group | undefined>(undefined)
  // Returns a handler instead of acting at once. Called without a group, it gives the handler that
  // closes the dialog.
  const show = (group?: Group) => () => {
    opened.value = group
  }
  // The overall row must stay first, because the Details button is left out by index 0. toPercent
  // takes the total before the part: with 40 targets of whom 10 are done it gets 40, then 10.
  return (
    <Card title={title}>
      <Table
        rows={[{ name: 'Overall', targets }, ...groupsOf(targets)]}
        columns={[
          ['Group', group => <b>{group.name}</b>],
          ['Respondents', group => group.targets.length],
          ['Response', group => doneIn(group).length],
          ['% Response', group => toPercent(group.targets.length, doneIn(group).length)],
          [
            'Action',
            (group, index) =>
              index > 0 && (
                <Button look="soft" aria-label={`Details of ${group.name}`} onClick={show(group)}>
                  Details
                </Button>
              ),
          ],
        ]}
      />
      {opened.value && <GroupDetails of={opened.value} onClose={show()} />}
    </Card>
  )
}

function GroupDetails({ of, onClose }: { of: Group; onClose: () => void }) {
  // The two lists split the group without overlap, so their lengths add up to its number of
  // respondents. An empty list still keeps its heading.
  const lists = useMemo(
    () => ({ 'Respondent List': doneIn(of), 'Non Respondent List': of.targets.filter(each => !each.done) }),
    [of],
  )
  return (
    <Dialog title={`Details of Response for class ${of.name}`} wide onClose={onClose} actions={<CloseButton />}>
      {Object.entries(lists).map(([title, rows]) => (
        <section key={title} class="mb-4" aria-label={title}>
          <h3 class="font-semibold">{title}</h3>
          <ReportTable columns={columns} rows={rows} height={320} />
        </section>
      ))}
    </Dialog>
  )
}
