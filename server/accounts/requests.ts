import { isDeepStrictEqual } from 'node:util'
import { may } from '../../contract/access.ts'
import { accessProblem, requestsIn } from '../../contract/accounts/requests.ts'
import { type OfficeRequest, schlReqAccessS } from '../../contract/accounts/workflow.ts'
import type { StudentLeaveRequest } from '../../contract/attendance/leave.ts'
import { checkChange, checkRecord } from '../../contract/check.ts'
import { dateOf, today } from '../../contract/days.ts'
import { type Context, type Handlers, only, signedIn, wrong } from '../core/access.ts'
import type { Publishers } from '../core/live.ts'
import { markupOf } from '../core/markup.ts'
import { created, writerOf } from '../core/writer.ts'
import type { WriteRules } from '../core/writes.ts'
import { membership } from '../setup/setup.ts'
import { redeemCode, sendCode } from './accessCodes.ts'
import { isPast } from './accounts.ts'

const admin = only(['admin'])

/** Who raises a request, and when. */
function raised(context: Context) {
  const { user, name } = writerOf(context)
  const contacts = [user.username, user.emails?.[0]?.address].filter(each => each && each !== name)
  const lists = context.asker.role?.alist?.addInfo
  const children = lists?.parent ? `parent of ${lists.stdlist?.map(each => each.studentName).join(', ')}` : undefined
  return {
    ...created(context),
    rst: 'in Progress' as const,
    astr: markupOf(
      [`${name}${contacts.length ? ` (${contacts.join(', ')})` : ''}`, children].filter(Boolean).join(', '),
    ),
  }
}

function openSchool({ everything }: Context, code: string) {
  const school = everything.get('School', code)
  if (!school || school.blocked) throw wrong(`There is no school with the code ${code}.`)
  return school
}

export const methods: Handlers = {
  schlList: signedIn(({ everything }) => ({
    schllist1: everything
      .find('School', { blocked: { $ne: true } }, { sort: { schoolName: 1 } })
      .map(({ _id, schoolName = _id }) => ({ value: _id, label: schoolName })),
  })),

  accessOne: signedIn((context, { _id, ...request }) => {
    const school = openSchool(context, request.schoolID)
    const [problem] = Object.values(accessProblem(request) ?? {})
    if (problem) throw wrong(problem)
    if (request.optionType === 'opt1') return redeemCode(context, request)
    if (request.optionType === 'opt2') return sendCode(context, request)
    const filed: Omit<OfficeRequest, '_id'> = { ...request, ...raised(context), wrkType: 'AccessReq' }
    context.everything.put('WrkFlw', filed)
    return `Your request is with ${school.schoolName}. You will see here what the school says.`
  }),

  addEnrollAuto: admin(({ store, schoolBy }, school, classId, feeId, studentID) => {
    const of = store.get('Classyear', classId)
    const student = store.get('Student', `${schoolBy(school)._id}-${studentID}`)
    if (!of || !student) throw wrong('This class or student no longer exists.')
    const { _id, admissionNo, studentName } = student
    const others = (of.studentList ?? []).filter(each => each._id !== _id || !isPast(each.dol))
    if (others.some(each => each._id === _id)) throw wrong('Already enrolled in the class/group')
    const place = { _id, studentID, admissionNo, studentName, feeId, doj: dateOf(today()) }
    const studentList = [...others, place]
    store.update('Classyear', of._id, { set: { studentList, currFilledSeat: studentList.length } })
    store.update('Student', _id, { push: { currClasses: membership(of, place) } })
  }),
}

export const publications: Publishers = {
  wrkflw: signedIn(({ asker }, from, before, search) => {
    const all = !!from && may(asker.roles, ['admin'])
    const own = !all && { creationId: asker.userId }
    return [{ cache: 'WrkFlw', selector: { ...requestsIn(from, before, search), ...own }, open: !all }]
  }),
}

// Direct writes

type Request = OfficeRequest | StudentLeaveRequest

/** Whether the asker answers requests to this school. */
const answers = ({ asker, store, everything }: Context, request: Request) =>
  may(asker.roles, ['admin']) && (store === everything || request.schoolID === asker.role?.schoolId)

const isOwn = ({ asker }: Context, request: Request) => !request.type && request.creationId === asker.userId

/** What those who ask may change of a request, and what the school besides. */
const asked = ['rdesc', 'pchk', 'tchk', 'schk', 'preq', 'treq', 'sreq', 'oreq', 'rst'] as const
const answered = [...asked, 'rcom', 'rid', 'rby', 'rdt'] as const

const without = (request: Request | undefined, fields: readonly string[]) => ({
  ...request,
  ...Object.fromEntries(fields.map(field => [field, undefined])),
})

export const writes: WriteRules = {
  WrkFlw: {
    insert: {
      who: 'signedIn',
      allow: (context, request) => {
        const { value, problems } = checkRecord(schlReqAccessS, request)
        if (problems) throw wrong(problems[0]!.text)
        // What people don't write is filed by the service alone.
        return isDeepStrictEqual(value, request) && !!openSchool(context, request.schoolID)
      },
      stamp: raised,
    },
    update: {
      who: 'signedIn',
      allow: (context, request, before) => {
        if (request.type || !(answers(context, request) || isOwn(context, request))) return false
        const fields = answers(context, request) ? answered : asked
        const set = Object.fromEntries(fields.map(field => [field, request[field]]))
        const { problems } = checkChange(schlReqAccessS, { set })
        if (problems) throw wrong(problems[0]!.text)
        return isDeepStrictEqual(without(request, fields), without(before, fields))
      },
      stamp: (context, request) => {
        if (!answers(context, request)) return {}
        const { creationId: rid, creationBy: rby, creationDate: rdt } = raised(context)
        return { rid, rby, rdt }
      },
    },
    remove: {
      who: 'signedIn',
      allow: (context, request) => !request.type && (answers(context, request) || isOwn(context, request)),
    },
  },
}
