/*
 * Lets the office choose a class or group and then change it, hand on its students or delete it.
 * Two subscriptions work together: one fills the chooser from the cache, the other brings the
 * chosen class whole. The choice lives in the shared state and is changed through the router, so
 * the chooser, the subscription and the editor follow the same id. Until that class is there, the
 * page shows a prompt or a note that there are none.
 */
import { Shapes } from 'lucide-preact'
import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { classLabel } from '../../../contract/classes/names.ts'
import { choose } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { Classyear } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Details } from '../../kit/Details.tsx'
import { Chooser } from '../../kit/form/Chooser.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived, NoData, ToChoose } from '../../kit/states.tsx'
import { useClassToSetUp } from '../pages/ClassPage.tsx'
import { AddClass } from './AddClass.tsx'
import { DeleteClass, HandOn } from './ClassActions.tsx'
import { OfficeForm } from './OfficeForm.tsx'

const links = {
  'List All': '/repClassStd',
  'Load Student': '/inputdata/3',
  'Load Teacher': '/inputdata/4',
  'Load in Excel format': '/inputdata/2',
  'Load Subject-Teacher': '/inputdata/12',
}

/** Where the office keeps the school's classes and groups. */
export default function ClassTeacherUpdate() {
  const all = useSubscription('classes1')
  // `of` stays undefined until the subscription for this id is ready without an error, so the
  // editor does not open on a partly loaded record.
  const { asked, of } = useClassToSetUp(state.class)
  // Bus routes are left out of the chooser; records without any type still match.
  const classes = Classyear.find({ schoolID: state.school, typeOfClass: { $ne: 'BusRoute' } })
  return (
    <Page title="Manage Groups/Classes" icon={Shapes} actions={<AddClass />}>
      <div class="flex flex-wrap gap-2">
        {Object.entries(links).map(([label, address]) => (
          <a key={address} class="btn btn-soft" href={address}>
            {label}
          </a>
        ))}
      </div>
      <Chooser
        label="Class/Group"
        options={classes.map(each => ({ value: each._id, label: classLabel(each) }))}
        value={state.class}
        onValue={id => choose({ class: id })}
      />
      {of ? (
        <Chosen of={of} />
      ) : (
        <Arrived of={[all, asked]}>
          {classes.length ? (
            <ToChoose>Choose a class or group to change it.</ToChoose>
          ) : (
            <NoData>There is no class or group yet.</NoData>
          )}
        </Arrived>
      )}
    </Page>
  )
}

/**
 * Everything that needs a loaded class. Copying is not offered here, only promoting and moving.
 * After the form is done the choice is cleared, which leaves `of` undefined and takes the page
 * back to its prompt.
 */
const Chosen = ({ of }: { of: ClassRecord }) => (
  <>
    <Card>
      <Details
        of={[
          ['Class/Group Internal Id', of._id],
          ['Class Group', of.class1],
          !!of.section && ['Section', of.section],
          ['Description', of.classDescription],
        ]}
      />
      <fieldset class="mt-4 flex flex-wrap gap-2" aria-label="Actions">
        <HandOn from={of} way="promote" />
        <HandOn from={of} way="move" />
        <DeleteClass of={of} />
      </fieldset>
    </Card>
    <OfficeForm of={of} after={() => choose({ class: undefined })} />
  </>
)
