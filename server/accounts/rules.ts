/*
 * States who may read and write accounts, the list of users, role records and requests to the
 * office, and what else happens around such a write. In a rule, check throws to stop a write,
 * stamp returns values that the server sets itself, and follow deals with the consequences. For
 * requests these depend on each other: stamp sets who answered and when, and follow reads those
 * fields to decide whether the person who asked is told.
 */
import { rolesOf, superAdmin } from '../../contract/access.ts'
import { Accounts, ListedUsers, OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import { type ListedUser, listedRoles } from '../../contract/accounts/user.ts'
import type { OfficeRequest } from '../../contract/accounts/workflow.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { notify } from '../core/outgoing/notify.ts'
import type { Context } from '../core/rights/access.ts'
import { wrote } from '../core/rights/access.ts'
import { assertOn } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { ownerOf } from '../core/rights/writer.ts'
import { assertStored } from '../core/wire/files.ts'
import { accountCalled } from './credentials.ts'
import { changeSchool } from './operator.ts'
import { announce, answerOf, assertModest, keepAnswered, openSchool, raised } from './requests.ts'

/**
 * Being an administrator isn't enough: the school of the request must also be found in what the
 * asker's own store shows.
 */
const answers = ({ is, store }: Context, request: OfficeRequest) =>
  is(['admin']) && !!store.get(Schools, request.schoolID)

/** What those who ask may change of a request, and what the school besides. */
const asked = ['rdesc', 'pchk', 'tchk', 'schk', 'preq', 'treq', 'sreq', 'oreq', 'rst'] as const
/**
 * The office may correct whatever the asker may. Of the four further fields, rid, rby and rdt are
 * filled by stamp when the office writes, whatever was sent.
 */
const answered = [...asked, 'rcom', 'rid', 'rby', 'rdt'] as const

export const rules = [
  rule(Accounts, {
    read: [
      { who: 'anyone', if: ({ asker }, user) => user._id === asker.userId },
      { who: ['admin'], fields: ['username', 'emails', 'createdAt', 'profile.userName', 'profile.picture'] },
      {
        who: ['admin'],
        open: true,
        // Somebody who asks for access may have no role yet. Having made a request that the
        // administrator can see is what shows their user name.
        if: ({ store }, user) => !!store.first(OfficeRequests, { creationId: user._id }),
        fields: ['username'],
      },
      { who: superAdmin, fields: ['username', 'profile'] },
    ],
    secret: ['services', 'registered_emails'],
    derived: {
      // Stored roles that carry a scope are left out and worked out afresh from the role record,
      // so they can't contradict it. With super-admin unscoped and admin scoped to GRN stored, and
      // a record that makes the person a teacher in MINI, the result is super-admin and teacher in
      // MINI.
      roles({ everything }, { _id: userId, roles = [] }) {
        const own = everything.first(RoleRecords, { userId })
        const here = own ? rolesOf(own).map(role => ({ role, scope: own.schoolId })) : []
        return [...roles.filter(each => !each.scope), ...here]
      },
      owner: ({ everything }, user) => ownerOf(everything, user, everything.first(RoleRecords, { userId: user._id })),
    },
    // People change their own name, photo and place. The rest of the profile is for the server to write.
    update: [
      {
        who: 'signedIn',
        if: ({ asker }, user) => user._id === asker.userId,
        fields: ['profile.userName', 'profile.picture', 'profile.location'],
      },
      { who: superAdmin, fields: ['profile'], moves: true },
    ],
    // An unchanged picture isn't looked up again, so other edits of the profile don't depend on
    // its file.
    check(_, { profile }, before) {
      if (profile?.picture !== before?.profile?.picture) assertStored([profile?.picture])
    },
    // A removed account has no user and is passed over. A new account with a school counts as a
    // change, because before is missing and its school reads as undefined.
    follow(context, user, before) {
      if (user && user.profile?.schoolID !== before?.profile?.schoolID) changeSchool(context.everything, user)
    },
  }),

  rule(ListedUsers, {
    read: ['admin'],
    derived: {
      // Neither the name nor the roles are kept in the list: they are looked up in the account and
      // the role record. Without a role record the role fields are undefined.
      username: ({ store }, { _id }) => accountCalled(store, _id),
      ...Object.fromEntries(
        listedRoles.map(field => [
          field,
          ({ store }: Context, { _id: userId }: ListedUser) => store.first(RoleRecords, { userId })?.[field],
        ]),
      ),
    },
  }),

  rule(RoleRecords, {
    read: [{ who: 'anyone', if: ({ asker }, role) => role.userId === asker.userId }, { who: ['admin'] }],
  }),

  rule(OfficeRequests, {
    read: [{ who: 'signedIn', if: wrote }, { who: ['admin'] }],
    insert: [
      { who: 'signedIn', open: true, fields: [...asked, 'wrkType', 'ref', 'creationId', 'creationBy', 'creationDate'] },
    ],
    update: [
      { who: 'signedIn', if: wrote, fields: asked },
      { who: ['admin'], if: answers, fields: answered },
    ],
    remove: [{ who: 'signedIn', if: wrote }, { who: ['admin'] }],
    check(context, request, before) {
      // The school must be open to requests when one is made, not when it is edited later.
      // Somebody with a role in GRN who asks GRN without a wrkOj needs the feature switched on
      // there, while the same person asking OWN doesn't.
      if (!before) {
        openSchool(context, request.schoolID)
        // Other schools can always be asked for access, and a page of its own brings what is about a fee or an enrolment.
        if (context.asker.role?.schoolId === request.schoolID && !request.wrkOj) assertOn(context, 'requests')
      }
      // Changing other fields doesn't count against the asker's measure. The last argument tells a
      // new request from a reworded one.
      if (!before || request.oreq !== before.oreq) assertModest(context, request, !before)
    },
    stamp(context, request, before) {
      // There are three cases: a new request gets its creation fields, an edit by somebody who
      // can't answer goes through keepAnswered, and what is left is the office answering.
      if (!before) return raised(context)
      if (!answers(context, request)) return keepAnswered(context, request, before)
      // The fields that raised makes for a new request serve here under other names: its creator
      // becomes the answerer and its creation date the date of the answer.
      const { creationId: rid, creationBy: rby, creationDate: rdt } = raised(context)
      // The status that the office chooses now is the answer.
      const { notReceived: _, ...wrkOj } = request.wrkOj ?? {}
      // The request comes back without notReceived. One that had no wrkOj gets none, rather than
      // an empty object.
      return { rid, rby, rdt, ...(request.wrkOj && { wrkOj }) }
    },
    follow({ everything }, request, before) {
      if (request && !before) return announce(everything, request)
      // Removed requests and those without an answer date stop here. So does an administrator's
      // answer to their own request, as they would be telling themselves.
      if (!before || !request?.rdt || request.rdt === before.rdt || request.rid === request.creationId) return
      notify(everything, [request.creationId], {
        schoolId: request.schoolID,
        text: answerOf(request),
        opens: { page: 'request', record: request._id },
      })
    },
  }),
]
