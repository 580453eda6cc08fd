/*
 * Lets somebody write a message to one of the audiences that their role and school offer.
 * `MsgWrite` works out these audiences and mounts `Compose`, which derives the kinds, the
 * recipients and the fields from the draft and hands them to `MessageForm`. Effects write back to
 * the draft where one answer rules out another: a second class, a kind that the audience doesn't
 * know, or recipients who are no longer on offer.
 */
import dayjs from 'dayjs'
import { PencilLine } from 'lucide-preact'
import { useEffect, useRef } from 'preact/hooks'
import { addDays, dateOf } from '../../contract/days.ts'
import { audiencesOf, kindsFor, recipientsIn } from '../../contract/messages/audiences.ts'
import type { Message } from '../../contract/messages/message.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { acting, isFamily, signature } from '../core/person/acting.ts'
import { school, user } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { shows } from '../core/school/features.ts'
import { formatcls } from '../core/school/helpers.ts'
import { useAnswer } from '../core/service/answers.ts'
import { Classyear, SchoolOther } from '../core/service/caches.ts'
import { config } from '../core/service/config.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from '../kit/Button.tsx'
import { Rep } from '../kit/files/Rep.tsx'
import { type Draft, useDraft } from '../kit/form/draft.ts'
import { Card, Page } from '../kit/Page.tsx'
import { NoData } from '../kit/states.tsx'
import { audiences, fieldsFor, type Recipient } from './compose.ts'
import { MessageForm } from './MessageForm.tsx'
import { classes, recipientsFor } from './recipients.ts'

export default function MsgWrite() {
  useSubscription('schools')
  // At home nobody but the administration has somebody to write to yet.
  const offered = signature.value ? audiencesOf(acting.value, school()) : []
  // With audiences on offer there is the form, with a signature but no audience a notice, and
  // without a signature the request to select a class. The `key` joins role and class, so a change
  // of either mounts `Compose` anew and its effects start over.
  return (
    <Page title={_('msgFormNotify_1', 'Write Message')} icon={PencilLine} about={signature.value}>
      {acting.value === 'SchoolAdmin' && <ForOffice />}
      {offered.length ? (
        <Card>
          <Compose key={`${acting.value} ${state.class}`} acting={acting.value!} offered={offered} />
        </Card>
      ) : signature.value ? (
        <NoData>The school takes no messages here.</NoData>
      ) : (
        <NoData>
          First Select a group or class to Write a Message
          <Button look="soft" class="mx-auto mt-3 flex" onClick={() => slidePanel.showPanel('roleSelectClsMsgWrite')}>
            Select
          </Button>
        </NoData>
      )}
      {!isFamily() && <Rep />}
    </Page>
  )
}

/** What only messages of the school's administration need. */
function ForOffice() {
  // Hooks can't stand behind a condition, so these subscriptions have a component of their own,
  // which is mounted for the office only and draws nothing.
  useSubscription('classes1')
  useSubscription('teachers')
  useSubscription('schoolsother', state.school, 'badge')
  return null
}

/**
 * The choices of the form and `badgeOf` both read from here, so a badge that can be picked is
 * looked up among the same ones.
 */
const badges = () => SchoolOther.find({ type: 'badge', applicableFor: 'Teacher' })

const choicesOf = (labels: Record<string, string>) => Object.entries(labels).map(([value, label]) => ({ value, label }))

/**
 * The order of the steps matters: the audience decides the kinds, these decide the kind, and
 * audience and kind together decide the fields.
 */
function Compose({ acting, offered }: { acting: string; offered: string[] }) {
  const draft = useDraft()
  const categories = useAnswer('sclCommon', 'appr')
  const audience = (draft.values.msgFor as string) ?? ''
  // A copy, because the next lines delete from it and the record from `kindsFor` may be shared.
  const kinds: Record<string, string> = { ...kindsFor(acting, audience) }
  if (!shows('homeworkNotes')) delete kinds.HomeWork
  if (!shows('todayInClass')) delete kinds.TodayInClass
  const wanted = (draft.values.msgType as string) ?? ''
  // A kind that isn't on offer is drawn as 'WebApp' at once. The draft follows later, through the
  // effect below.
  const kind = wanted in kinds ? wanted : 'WebApp'
  const pickedClasses = (draft.values.msgClass2 as string[]) ?? []
  // The last one wins: of ['a', 'b'] it is 'b', and the effect cuts the draft down to ['b']. For
  // an empty list it is undefined.
  const pickedClass = pickedClasses.at(-1)
  // Another class takes the place of the first: the students to choose from are those of one.
  useEffect(() => {
    // After the cut the length is 1, so the run that follows enters nothing and the effect comes
    // to rest.
    if (pickedClasses.length > 1) draft.enter('msgClass2', [pickedClass])
  }, [pickedClasses.length])
  // The office has the names of the other classes, but not their students.
  useSubscription('classesone', pickedClass)
  const recipients = recipientsFor(audience, pickedClass)
  useSelectAll(draft, audience, recipients)
  // Another audience may know no such kind.
  useEffect(() => {
    // What was entered earlier may have come back since this was drawn.
    if (kind !== wanted && (draft.values.msgType ?? '') === wanted) draft.offer('msgType', kind)
  }, [kind, wanted])

  const fields = fieldsFor(acting, audience, kind)
  // The first check keeps two missing names from counting as equal, which would offer the field to
  // anybody without a username.
  if (user.value?.username && user.value.username === config.testAccountUserName) fields.push('test')
  const toClasses = audience === 'Class' ? [state.class] : ((draft.values.msgClass as string[] | undefined) ?? [])
  // Serves the hint under the text. A class that isn't in the cache counts as not hidden.
  const hidden = toClasses.filter(id => Classyear.findOne(id)?.hideClass).map(formatcls)
  const isPraise = kind === 'Reco' || kind === 'Badge'
  const everybody = audience === 'Admin2' ? 'Select All Employee/Teachers' : 'Select All Students'
  // `start` gives the first values for a day: for 'HomeWork' the target date is one day later, so
  // the 5th gives the 6th, and for other kinds it stays the 5th. `also` replaces the bare id of a
  // badge by the whole badge.
  return (
    <MessageForm
      about={[acting !== 'SchoolAdmin' && state.class]}
      draft={draft}
      fields={fields}
      recipients={recipients}
      writer={{
        acting,
        from: `from ${acting === 'SchoolAdmin' ? school()?.schoolName : signature.value}`,
        school: state.school!,
        classId: state.class,
      }}
      start={day => ({
        msgType: 'WebApp',
        targetDate: dateOf(addDays(day, kind === 'HomeWork' ? 1 : 0)),
        validFrom: dayjs().startOf('minute').toDate(),
        msgComment: true,
      })}
      also={({ badge }) => (badge ? { badge: badgeOf(badge.badgeId) } : {})}
      looks={{
        msgFor: {
          input: 'select',
          choices: offered.map(value => ({
            value,
            label: value === 'Class' ? `For Class(${formatcls(state.class)})` : audiences[value]!.label,
          })),
        },
        msgType: { label: 'Kind', input: 'select', choices: choicesOf(kinds) },
        msgClass: { choices: recipients },
        stdTeachMsg: {
          hint: hidden.length
            ? `Families don’t get this while it is hidden from them: ${hidden.join(', ')}`
            : undefined,
        },
        msgClass2: { label: 'Please select one class only', choices: classes() },
        chkStdAll: { label: everybody, input: 'yesno' },
        msgStudent: { choices: recipients },
        msgTeacher: { choices: recipients },
        sms: {
          label: 'Notification Text',
          placeholder: 'notification message to be sent..',
          hint: '(Notification will only go to Mobile App Users)',
        },
        targetDate: { label: isPraise ? 'Award Date' : audience === 'Admin' ? 'Valid for' : 'For Date' },
        validFrom: { label: 'Award Date' },
        msgSubject: {
          label: 'Subject',
          placeholder: isPraise ? 'Award....' : audience === 'Admin' ? 'School Notice' : 'Type Subject...',
        },
        message: { label: 'Message', placeholder: 'Please type your note here..', height: 240 },
        apprType: { label: 'Category', placeholder: 'Category..', input: 'select', choices: categories.value ?? [] },
        'badge.badgeId': {
          label: 'Badge',
          placeholder: 'Select Badge..',
          choices: badges().map(({ code = '', desc = code }) => ({ value: code, label: desc })),
          hint: '(Badges expire automatically after 30 days)',
        },
        attachURL: { label: 'Attach Files' },
        msgComment: { label: 'Comments Allowed', input: 'yesno' },
        test: { label: 'Test', input: 'yesno' },
      }}
    />
  )
}

/** A message needs words and a picture for its badge, which the school's list can do without. */
function badgeOf(badgeId: string): Message['badge'] {
  // The defaults step in both where no badge has this code and where the one found lacks a value.
  // `points` has no default and may stay undefined.
  const { desc = badgeId, badgeUrl = '/clap.png', points } = badges().find(badge => badge.code === badgeId) ?? {}
  return { badgeId, desc, badgeUrl, points }
}

/** Ticking "all" fills the list, from which single ones can still be taken out. They stay out when the roll changes. */
function useSelectAll(draft: Draft, audience: string, recipients: readonly Recipient[]) {
  const all = !!draft.values.chkStdAll
  // A new array with each drawing, which is why the effect depends on the ids joined into one
  // text.
  const offered = recipients.map(each => each.value)
  // What the last run saw, to tell which of audience, tick and roll has changed. A ref, as keeping
  // it must not cause another drawing.
  const before = useRef<{ audience: string; all: boolean; offered: string[] }>(undefined)
  useEffect(() => {
    const last = before.current
    // Stored ahead of every return below, so that each run compares with the one right before it.
    before.current = { audience, all, offered }
    // A message that comes back keeps its recipients, also while the lists to choose from arrive.
    if (!last?.audience) return
    // A message to the class in context has no list of recipients to keep in step.
    const field = audience === 'Class' ? undefined : recipientsIn[audience]
    const moved = last.audience !== audience
    // The tick was made for the audience before, and must not select everybody of the new one.
    if (moved) draft.enter('chkStdAll', false)
    if (!field) return
    // Ticking enters all on offer; unticking or moving to another audience empties the field. The
    // check of `moved` is needed since `all` can still be true in this run.
    if (moved || last.all !== all) return draft.enter(field, all && !moved ? offered : undefined)
    // From here on audience and tick are as before, and only the roll differs.
    const chosen = (draft.values[field] as string[] | undefined) ?? []
    // The list has only just arrived. Without this return a ticked "all" would take everybody for
    // new and bring back those who were taken out.
    if (!last.offered.length && chosen.length) return
    // Keeps the chosen who are still on offer and, with "all" ticked, adds those who are new. With
    // a, b, c on offer before, a and c chosen, and b, c, d on offer now, the result is c and d: a
    // has gone, and b stays out.
    const kept = offered.filter(id => chosen.includes(id) || (all && !last.offered.includes(id)))
    // A field that was empty and stays empty is left alone; one that becomes empty gets undefined
    // instead of an empty list.
    if (kept.length || chosen.length) draft.enter(field, kept.length ? kept : undefined)
  }, [all, audience, offered.join()])
}
