/*
 * Shows the dialog that narrows the message feed. It starts from the filter held in feed, and
 * saving writes the choice back there, so nothing is sent from here. The form's field names differ
 * from those of the feed, so they are translated on the way in and again on the way out.
 */
import { list, record, required, text } from '../../contract/fields.ts'
import { FormDialog } from '../kit/form/FormDialog.tsx'
import { feed } from './feed.ts'

/**
 * The last three fields depend on filterTyp: choosing Student asks for students, Class for classes
 * and SStr for a text. The other choices need nothing more.
 */
const msgFilter = record({
  filterTyp: required(
    text('Filter by', {
      input: 'select',
      choices: [
        { value: 'Clear', label: 'Clear Filters' },
        { value: 'School', label: 'School' },
        { value: 'Mine', label: 'My Posts' },
        { value: 'Student', label: 'Student' },
        { value: 'Class', label: 'Class/Group' },
        { value: 'Apprv', label: 'Approved by me' },
        { value: 'Mgmt', label: 'Msg for Management' },
        { value: 'Parent', label: 'Msg from Parents' },
        { value: 'SMsg', label: 'Msg from Students' },
        { value: 'SStr', label: 'Search String' },
      ],
    }),
  ),
  filterStd: list(text(), 'Student', { choices: { pick: 'stdlist' }, when: { filterTyp: 'Student' } }),
  filterCls: list(text(), 'Class/Group', { choices: { pick: 'classlist' }, when: { filterTyp: 'Class' } }),
  searchStr: text('Search String to filter', { when: { filterTyp: 'SStr' } }),
})

/** Chooses which messages the feed shows. */
export default function Filter({ onClose }: { onClose: () => void }) {
  const { mtype, mstd, mcls, mstr } = feed.value.filter
  return (
    <FormDialog
      title="Filter Message"
      onClose={onClose}
      reset=""
      done=""
      passing
      schema={msgFilter}
      start={{ filterTyp: mtype, filterStd: mstd, filterCls: mcls, searchStr: mstr }}
      submit="Filter"
      save={({ filterTyp, filterStd, filterCls, searchStr }) => {
        const filter = { mtype: filterTyp, mstd: filterStd, mcls: filterCls, mstr: searchStr }
        // The other parts of the feed are kept, but a message opened on its own is let go, so that
        // the new filter decides what shows.
        feed.value = { ...feed.value, opened: undefined, filter }
      }}
    />
  )
}
