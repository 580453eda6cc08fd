import type { AccountMethods } from './accounts/calls.ts'
import type { RequestMethods, RequestPublications } from './accounts/requests.ts'
import type { RoleMethods, RolePublications } from './accounts/roles.ts'
import type { AttendanceMethods, AttendancePublications } from './attendance/calls.ts'
import type { FeesMethods } from './fees/calls.ts'
import type { FileMethods } from './files.ts'
import type { MeetingPublications } from './meetings/calls.ts'
import type { FeedMethods, MessageMethods, MessagePublications } from './messages/calls.ts'
import type { PeopleMethods, PeoplePublications } from './people/calls.ts'
import type { PlanningPublications } from './planning/calls.ts'
import type { SetupMethods, SetupPublications } from './setup/calls.ts'
import type { PickListMethods } from './setup/pickLists.ts'
import type { WebsiteMethods, WebsitePublications } from './website/calls.ts'
import type { WellbeingMethods, WellbeingPublications } from './wellbeing/calls.ts'

/** Everything that can be called. What isn't here can't be asked for: neither compiler nor server knows it. */
export interface Methods extends AccountMethods {}
export interface Methods extends AttendanceMethods {}
export interface Methods extends FeesMethods {}
export interface Methods extends FileMethods {}
export interface Methods extends MessageMethods {}
export interface Methods extends PeopleMethods {}
export interface Methods extends PickListMethods {}
export interface Methods extends RequestMethods {}
export interface Methods extends RoleMethods {}
export interface Methods extends SetupMethods {}
export interface Methods extends WebsiteMethods {}
export interface Methods extends WellbeingMethods {}
export interface Methods
  extends AccountMethods,
    AttendanceMethods,
    FeedMethods,
    FeesMethods,
    FileMethods,
    MessageMethods,
    PeopleMethods,
    PickListMethods,
    SetupMethods,
    WellbeingMethods {}

/** Everything that can be subscribed. */
export interface Publications extends AttendancePublications {}
export interface Publications extends MeetingPublications {}
export interface Publications extends MessagePublications {}
export interface Publications extends PeoplePublications {}
export interface Publications extends PlanningPublications {}
export interface Publications extends RequestPublications {}
export interface Publications extends RolePublications {}
export interface Publications extends SetupPublications {}
export interface Publications extends WebsitePublications {}
export interface Publications extends WellbeingPublications {}

export type Method = keyof Methods
export type Publication = keyof Publications
export type Answer<M extends Method> = ReturnType<Methods[M]>

/** What the service says when it can't or won't do something. */
export interface Refusal {
  text: string
  /** The asker has no right to it. */
  refused?: boolean
}

/** Something that a direct write does to a collection. */
export type Write =
  { insert: Record<string, unknown> } | { update: string; change: import('./change.ts').Change } | { remove: string }
