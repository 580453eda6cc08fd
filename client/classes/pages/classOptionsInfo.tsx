/*
 * Lets staff managers switch the features of a class and its students on or off. The record is
 * laid over a set of defaults in which each switch is on, and the form shows the result. Saving
 * hands the change and the record itself, without those defaults, to the update.
 */
import { useMemo } from 'preact/hooks'
import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { Classyear } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { ClassForm, ClassPage, mayStaff } from './ClassPage.tsx'

/**
 * The keys head the groups in the form. A name added here also gets its default through `allOn`.
 */
const switches = {
  'Class Options for menu': [
    'optClsTimetable',
    'optClsGallery',
    'optClsTodayinclass',
    'optClsHomework',
    'optClsClasswork',
    'optClsResources',
    'optClsTitbits',
    'optClsDemography',
  ],
  'Student Options': ['optStdReviews', 'optStdAcheivements', 'optStdResults', 'optStdAttendence', 'optStdGallery'],
} as const

/** A switch that was never set is on. */
const allOn = Object.fromEntries(Object.values(switches).flatMap(names => names.map(name => [name, true])))

/** Which features the class and its students have. */
export default function ClassOptionsInfo() {
  return <ClassPage title={_('classOptionsInfo_1', 'Class Options')}>{of => <Switches of={of} />}</ClassPage>
}

function Switches({ of }: { of: ClassRecord }) {
  // The record is spread last so that a stored false wins: `optClsGallery: false` stays off, while
  // a missing `optClsHomework` comes out on. The memo keeps one object until the record changes.
  return (
    <ClassForm
      of={useMemo(() => ({ ...allOn, ...of }), [of])}
      may={mayStaff(of)}
      fields={switches}
      save={change => Classyear.update(of._id, change, of)}
    />
  )
}
