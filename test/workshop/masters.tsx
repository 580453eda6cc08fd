import { setSubject, state } from '../../client/core/person/state.ts'
import { SchoolOther } from '../../client/core/service/caches.ts'
import { Details } from '../../client/kit/Details.tsx'
import { MasterDetail } from '../../client/kit/masters/MasterDetail.tsx'
import { MasterList } from '../../client/kit/masters/MasterList.tsx'
import { master } from '../../client/kit/masters/master.ts'
import { Locations } from '../../contract/setup/masters.ts'

const locations = master(Locations, {
  create: { title: 'Create Location' },
  update: { fields: ['sensitive'] },
  deleted: 'Location has been deleted.',
})

/** No router reads the address here. */
addEventListener('hashchange', () => {
  setSubject({ record: new URLSearchParams(location.hash.slice(2)).get('record') ?? undefined })
})

/** A list whose masters have a page of their own. Only an administrator can change them: `&as=principal`. */
export default function Masters() {
  if (!SchoolOther.findOne(state.record))
    return <MasterList of={locations} title="Locations" card={({ desc }) => desc} detail={{ href: '#' }} />
  return (
    <MasterDetail of={locations} title="Location">
      {({ desc }) => <Details of={[['Location Description', desc]]} />}
    </MasterDetail>
  )
}
