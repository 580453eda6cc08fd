import { state } from '../../client/core/person/state.ts'
import { MasterDetail } from '../../client/kit/masters/MasterDetail.tsx'
import { MasterList } from '../../client/kit/masters/MasterList.tsx'
import { master } from '../../client/kit/masters/master.ts'
import { RecordDetails } from '../../client/kit/RecordDetails.tsx'
import { Locations, SchlLocation } from '../../contract/setup/masters.ts'

const locations = master(Locations, {
  create: { title: 'Create Location' },
  update: { fields: ['sensitive'] },
  deleted: 'Location has been deleted.',
})

/** A list whose masters have a page of their own. Only an administrator can change them: `&as=principal`. */
export default function Masters() {
  state.school ??= 'GRN'
  if (!state.ssele)
    return <MasterList of={locations} title="Locations" card={({ desc }) => desc} detail={{ href: '#' }} />
  return (
    <MasterDetail of={locations} title="Location" list="#">
      {location => <RecordDetails schema={SchlLocation} of={location} fields={['desc', 'sensitive', 'deptId']} />}
    </MasterDetail>
  )
}
