/*
 * Shows the ID tags of one person in a card, with a button to add a tag and one to close each
 * active tag. `TagDetails` subscribes to the person's tags and reads them from the `NfcTags`
 * cache. Both buttons ask first, then call the service for the current school and report the
 * result through the same kind of notice. Neither touches the cache itself, so the table changes
 * only when the cache does.
 */
import { Plus } from 'lucide-preact'
import { oddDay, today } from '../../../contract/days.ts'
import { meanings } from '../../../contract/meant.ts'
import type { PersonKind } from '../../../contract/people/person.ts'
import { state } from '../../core/person/state.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { NfcTags } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { ask } from '../../core/work/notices.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'

interface Props {
  /**
   * Goes along with `rid` in the subscription, the cache lookup and the call that adds a tag.
   */
  rtype: PersonKind
  /** The person's record. */
  rid: string
  /**
   * May be undefined, and is sent on as it is when a tag is added.
   */
  rname: string | undefined
}

/**
 * Shared by adding and closing, so both failures read alike.
 */
const failed = ['error', 'Ooops! ..met with an error. '] as const

/**
 * Answers come back in the order of the inputs, tag ID and then date, and the `run` of the add
 * button destructures them by that order.
 */
const askTag = () =>
  ask({
    title: 'Enter Tag Details',
    inputs: [{ label: 'Tag ID' }, { label: 'Valid From', type: 'date', oddIn: oddDay }],
    cancel: 'Cancel',
    // One blank answer is enough to refuse: ['A1', ''] is turned down. The `!` on `macId` and
    // `from` in the add button relies on this check.
    refuse: answers => (answers.every(Boolean) ? undefined : 'Both Tag ID and Date has to be entered'),
  })

/** The ID tags of one student or employee. */
export function TagDetails({ rtype, rid, rname }: Props) {
  // Kept so that `Missing` can tell how the subscription stands when the cache holds no tag for
  // this person.
  const subscription = useSubscription('getTag', rid, rtype)
  const tags = NfcTags.find({ id: rid, rtype })
  // `addTagToStudent` is called for staff as well; the last argument, `rtype`, tells the kinds
  // apart. A row offers Close only while its tag has 'Y' as `active`.
  return (
    <Card title="Tag Details">
      <div class="grid grid-cols-1 gap-3">
        <ActionButton
          label="Add Tag"
          icon={Plus}
          class="justify-self-start"
          ask={askTag}
          run={([macId, from]) => call('addTagToStudent', state.school!, rid, rname, macId!, from!, rtype)}
          done={['success', 'Tag Added']}
          failed={failed}
          toast
        />
        {tags.length ? (
          <Table
            rows={tags}
            keyOf={tag => tag._id}
            named={1}
            columns={[
              ['Name', tag => tag.idName],
              ['Tag Id', tag => tag.macId],
              ['Valid From', tag => tag.sDt],
              ['Valid To', tag => tag.eDt],
              ['Active', tag => tag.active],
              ['Updated At', tag => ldatet(tag.upDt)],
              ['Action', tag => tag.active === 'Y' && <CloseTag id={tag._id} />],
            ]}
          />
        ) : (
          <Missing of={subscription}>No Tag Associated</Missing>
        )}
      </div>
    </Card>
  )
}

/**
 * What the question yields is passed on to `disableTag` as its last argument. The closing day is
 * worked out when the call is made, not when the button is drawn.
 */
const CloseTag = ({ id }: { id: string }) => (
  <ActionButton
    label="Close"
    look="soft"
    ask={asking.meant('Are you sure?', meanings.tag, {
      text: "You should use this option only when the Student/Staff has left and you want to disable this record as the ID is no longer used.Today's date will be used to close the record!",
      confirm: 'Yes, do it!',
    })}
    run={meant => call('disableTag', state.school!, id, today(), meant)}
    done={['success', 'Tag Closed']}
    failed={failed}
    toast
  />
)
