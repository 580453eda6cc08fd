/*
 * Edits a class, group or bus route with the fields that suit its kind and the user's role. The
 * record picks the shape, and the shared class form draws it and asks its own questions about
 * members and fees before it calls the save given here. That save checks the role, asks about
 * closing and about stops, and only then updates the record. A false from any of these steps ends
 * it with nothing written.
 */
import { applyChange } from '../../../contract/change.ts'
import { type Classyear as ClassRecord, isRoute } from '../../../contract/classes/classyear.ts'
import { strandedOn } from '../../../contract/transport/busStops.ts'
import { transportOffice } from '../../../contract/transport/roles.ts'
import { routeFields, routeLists } from '../../../contract/transport/routes.ts'
import { allowed } from '../../core/person/session.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { Classyear } from '../../core/service/caches.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import { ClassForm, type ClassFormProps } from '../pages/ClassPage.tsx'
import { studentFields } from '../pages/lists.ts'

type Shape = Pick<ClassFormProps, 'fields' | 'looks'>

const searched = { input: 'search' } as const

const classShape = (aClass: ClassRecord): Shape => ({
  fields: [
    'status',
    'hideClass',
    'year',
    'typeOfClass',
    'typeOfClassO',
    'classDescription',
    'maxSeats',
    'feeTemplate',
    'classTeacher',
    ...studentFields(aClass),
  ],
  looks: {
    status: { label: 'Class Active', input: 'radio' },
    hideClass: { input: 'radio' },
    year: searched,
    typeOfClass: searched,
  },
})

const route = { when: { typeOfClass: 'BusRoute' } }
/**
 * Spreads the route condition in, so these fields need both: the type BusRoute and enroll switched
 * on.
 */
const enrolling = { when: { ...route.when, enroll: true } }

/**
 * `satisfies` checks the shape but keeps `fields` known as a plain list, which the filter below
 * needs.
 */
const routeShape = {
  fields: [
    'status',
    'year',
    'typeOfClass',
    'classDescription',
    'classDescriptionLong',
    'busNo',
    'busDriver',
    'enroll',
    'enrollAuto',
    'enrollStDt',
    'enrollEnDt',
    'enrollType',
    'feeTemplate',
    'busStop',
    'studentList.studentID',
    'studentList.bstop',
    'studentList.feeId',
    'studentList.doj',
    'studentList.dol',
    'classTeacher',
  ],
  looks: {
    year: searched,
    typeOfClass: searched,
    classDescription: { ...route, label: 'Bus route' },
    classDescriptionLong: { ...route, label: 'Bus route description' },
    busNo: { ...route, ...searched, label: 'Bus route number' },
    busDriver: { ...route, label: 'Bus Drivers' },
    enroll: route,
    enrollAuto: enrolling,
    enrollStDt: enrolling,
    enrollEnDt: enrolling,
    enrollType: enrolling,
    feeTemplate: route,
    busStop: route,
    'busStop.id': { label: 'Stop' },
    studentList: route,
    classTeacher: route,
  },
} satisfies Shape

/** Year, kind and fees are the administrators'. */
const officeFields: readonly string[] = [...routeFields, ...routeLists]
const transportShape: Shape = {
  ...routeShape,
  fields: routeShape.fields.filter(field => officeFields.includes(field.split('.')[0]!)),
}

/**
 * For a route, administrators get every field and others only those of the transport office. Any
 * other record has a single shape, whatever the role.
 */
function shapeFor(aClass: ClassRecord) {
  if (!isRoute(aClass)) return classShape(aClass)
  return allowed(['admin']) ? routeShape : transportShape
}

const mayClose = asking.sure(
  'Its families and staff will no longer reach what belongs to it, such as homework that can still be handed in or marked.',
  'Yes, make it inactive',
)

/** A class, group or bus route with all its members, as its office keeps it. */
export function OfficeForm({ of, after }: { of: ClassRecord; after: () => void }) {
  return (
    <ClassForm
      of={of}
      may
      {...shapeFor(of)}
      save={async (change, from, meant) => {
        // The role needed depends on the record as it was opened, not on a type newly chosen in
        // the form.
        if (!allowed(isRoute(of) ? transportOffice : ['admin'])) {
          toast.error('You are not authorized!', 'Error!')
          return false
        }
        // Asks only when an active class is switched off. An untouched status is undefined in the
        // change, hence the strict comparison with false.
        if (from.status && change.set?.status === false && !(await mayClose())) return false
        // Looks at the record as it would be after the change, and only if the stops are part of
        // it. What comes back is itself the text of the question.
        const stranded = change.set?.busStop && strandedOn(applyChange(from, change))
        if (stranded && !(await asking.sure(stranded)())) return false
        // Must stay below the questions, and the pick lists after it: a failed update throws and
        // leaves them as they are.
        await Classyear.update(from._id, change, from, meant)
        outdatePickLists()
      }}
      after={after}
      done=" updated"
      failed="Some problem with class record update! "
    />
  )
}
