import { management, staff, teaching } from '../../contract/access.ts'
import { Resources } from '../../contract/quizzes/kinds.ts'
import { listFields, nobodyChosen, numberIn, type Resource } from '../../contract/quizzes/resources.ts'
import { type Context, isOwn, signedIn, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { loader } from '../people/repositories.ts'

/** The chosen classes, students or employees, or else the school. A bulk load may name them only in `typeId`. */
function audienceOf(resource: Resource): string[] {
  const field = listFields[resource.rType]
  return field ? (resource[field] ?? resource.typeId ?? []) : [resource.schoolId]
}

const isPerson = (rType: Resource['rType']) => rType === 'student' || rType === 'staff'

/** The id of the record of one of the audience. */
const idOf = ({ rType, schoolId }: Resource, member: string) => (isPerson(rType) ? `${schoolId}-${member}` : member)

type ByAudience = Record<Resource['rType'], (context: Context, id: string) => boolean>

const reads: ByAudience = {
  class: (context, id) =>
    context.opensClass(id, 'staff') || (context.opensClass(id) && finds(context, 'classResources', id)),
  student: ({ opensStudent }, id) => opensStudent(id),
  staff: ({ isEmployee }, id) => isEmployee(id),
  schoolStaff: ({ is }) => is(staff),
  allSchool: () => true,
}

/** Besides the management, who gives to all. */
const gives: ByAudience = {
  class: ({ opensClass }, id) => opensClass(id, 'staff'),
  student: ({ is, opensStudent }, id) => is(teaching) || opensStudent(id),
  staff: ({ isEmployee }, id) => isEmployee(id),
  schoolStaff: () => false,
  allSchool: () => false,
}

const caches = {
  class: 'Classyear',
  student: 'Student',
  staff: 'Teacher',
  schoolStaff: 'School',
  allSchool: 'School',
} as const

/** Those of the audience for whom the asker reads it. */
const reached = (context: Context, resource: Resource) =>
  audienceOf(resource).filter(member => reads[resource.rType](context, idOf(resource, member)))

function mayGive(context: Context, resource: Resource) {
  const members = audienceOf(resource)
  return members.length > 0 && members.every(member => gives[resource.rType](context, idOf(resource, member)))
}

/** The audience in its own list and in the general one, and in no other. */
export function addressed({ rType }: Pick<Resource, 'rType'>, members: string[]): Partial<Resource> {
  const field = listFields[rType]
  const none = { typeIdClass: undefined, typeIdStudent: undefined, typeIdStaff: undefined }
  return { ...none, typeId: members, ...(field && { [field]: members }) }
}

/** A card opens its file, or else its link, also when that is changed. */
function addressOf({ attachURL, lurl }: Resource, before: Resource | undefined) {
  return !attachURL || attachURL === before?.lurl ? lurl : attachURL
}

export const rules = [
  rule(Resources, {
    read: [
      { who: management },
      { who: 'signedIn', if: (context, resource) => isOwn(context, resource.loadedUserId) },
      {
        who: 'signedIn',
        if: (context, resource) => reached(context, resource).length > 0,
        fields: ['rType', 'descs', 'descl', 'imageLink', 'lurl', 'attachURL', 'loadedBy', 'creationDate'],
        // Who else has got it is nobody's business.
        partly: (context, resource) => addressed(resource, reached(context, resource)),
      },
    ],
    insert: [{ who: management }, { who: 'signedIn', if: mayGive }],
    update: ['admin'],
    remove: ['admin'],
    fixed: ['rType', 'typeId', 'typeIdClass', 'typeIdStudent', 'typeIdStaff'],
    check({ store }, resource, before) {
      if (before) return
      const members = audienceOf(resource)
      if (!members.length) throw wrong(nobodyChosen)
      const unknown = members.filter(member => !store.get(caches[resource.rType], idOf(resource, member)))
      if (unknown.length) throw wrong(`The school has no student, employee or class ${unknown.join(', ')}.`)
    },
    stamp: (context, resource, before) => ({
      attachURL: addressOf(resource, before),
      ...(!before && { ...loader(context), ...addressed(resource, audienceOf(resource)) }),
    }),
  }),
]

export const publications: Publishers = {
  resList: signedIn((context, rType, id) => {
    // A family that asked about another child would learn what the two have got together.
    if (!context.is(staff) && !reads[rType](context, id)) return []
    return [records(Resources, { rType, typeId: isPerson(rType) ? numberIn(id) : id })]
  }),
}
