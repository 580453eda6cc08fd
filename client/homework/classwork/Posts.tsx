/*
 * Shows the comments and responses under a piece of class work, with the forms to write them and,
 * for staff, the rating of responses. Both kinds are records of the same Classwork collection as
 * the work itself, tied to it by parentId and told apart by a flag. Comments and Responses each
 * read their posts from the cache, render them in a Thread and send new ones through a service
 * call, while deleting and rating act on the collection directly. The student passed in decides
 * for whom a family writes and which response counts as its own.
 */
import { MessageCircle, PenLine, Star } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { presentOr } from '../../../contract/classes/stays.ts'
import { active, PostSchema, type Classwork as Work } from '../../../contract/homework/classwork.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { Classwork, Classyear } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Stars } from '../../kit/Stars.tsx'
import { Named } from '../../kit/whose.tsx'
import { Written } from '../content/Facts.tsx'
import { notSaved } from './AddWork.tsx'

interface Props {
  /**
   * The parent work; its _id becomes the parentId of the posts written here.
   */
  to: Work
  /** For whom a family writes. */
  student: string | undefined
}

/**
 * The flags read the other way round from what they select: comments are fetched with noComments,
 * responses with noResponse. Oldest come first, unlike the list of works, which puts the newest on
 * top.
 */
const postsTo = ({ _id }: Work, kind: { noComments: true } | { noResponse: true }) =>
  Classwork.find({ parentId: _id, ...kind }, { sort: { creationDate: 1 } })

/**
 * What both writing forms have in common. The about list holds kind, work and child, so it differs
 * between a comment and a response, and between two children of one family. The const assertion
 * keeps values such as 'soft' as literal types, which plain strings would lose when spread into
 * the button.
 */
const posting = ({ to, student }: Props, is: 'comment' | 'response') =>
  ({
    look: 'soft',
    wide: true,
    stays: true,
    schema: PostSchema,
    about: [is, to._id, student],
    // Adds the link to the parent work, which the author never sees as a field; without it postsTo
    // would not find the post again.
    stamp: () => ({ parentId: to._id }),
    failed: notSaved,
  }) as const

interface ThreadProps {
  title: string
  /**
   * A string where a plain number won't do: responses show a fraction such as 3/25.
   */
  count: string | number
  write: ComponentChildren
  children: ComponentChildren
}

/**
 * The frame around either kind of post. Its list styles the direct children, so each post should
 * be a single li element; with no posts the empty list is hidden.
 */
const Thread = ({ title, count, write, children }: ThreadProps) => (
  <section class="card-box grid grid-cols-1 gap-2" aria-label={title}>
    <header class="flex flex-wrap items-center justify-between gap-2">
      <h2 class="font-semibold">
        {title} <span class="badge badge-soft">{count}</span>
      </h2>
      {write}
    </header>
    <ul class="divide-y divide-base-300 empty:hidden *:grid *:grid-cols-1 *:gap-1 *:py-3 *:last:pb-0">{children}</ul>
  </section>
)

/** A student who writes for himself isn't named twice. */
function byline({ studentName, teacherName, creationBy, creationDate }: Work) {
  // The set drops a repeated name and the filter drops missing ones. Student A writing as A gives
  // "A on …", and B writing for A gives "A - B on …". The teacher's name counts only when
  // studentName is null or undefined.
  const names = new Set([studentName ?? teacherName, creationBy].filter(Boolean))
  return `${[...names].join(' - ')} on ${ldatet(creationDate)}`
}

const small = 'text-base-content/70 text-sm italic'

/**
 * A comment can be deleted by staff who are teaching here, or by the account that created it. The
 * split of teaching from the other props lets the rest go to posting unchanged.
 */
export function Comments({ teaching, ...props }: Props & { teaching: boolean }) {
  const comments = postsTo(props.to, { noComments: true })
  return (
    <Thread
      title="Comments"
      count={comments.length}
      write={
        <FormButton
          {...posting(props, 'comment')}
          save={post => call('addClassworkComm', post, props.student)}
          label="Write comment"
          icon={MessageCircle}
          title="Write Comments"
          submit="Add Comment"
          done={['success', 'Class work Comment Posted']}
        >
          <p>Read by all families and teachers of the class.</p>
        </FormButton>
      }
    >
      {comments.map(comment => (
        <Named as="li" key={comment._id} name={byline(comment)}>
          <Written of={comment.workDesc} />
          <div class="flex items-center gap-2">
            <p class={`grow ${small}`}>{byline(comment)}</p>
            {(teaching || comment.creationId === account.value) && (
              <DeleteButton bare label="Delete comment" run={() => Classwork.remove(comment._id)} />
            )}
          </div>
        </Named>
      ))}
    </Thread>
  )
}

/** All of them for the staff. A family reads its own, and of the others learns how many they are. */
export function Responses({ teaching, ...props }: Props & { teaching: boolean }) {
  const { to, student } = props
  // Keeps every response the cache holds, with or without text, because the count in the heading
  // needs them all.
  const responses = postsTo(to, { noResponse: true })
  // Only responses that carry text are listed. With 10 responses of which 1 has text, the heading
  // still counts 10 but a single entry is shown.
  const readable = responses.filter(response => response.workDesc)
  // With a student, the match on studentID is enough, whichever family member wrote it. Without
  // one, studentID must be undefined as well and the post must come from this account, so that a
  // teacher finds only what he wrote himself.
  const mine = readable.find(each => each.studentID === student && (student || each.creationId === account.value))
  // A parent may have opened work of another child's class: only the service knows for which child that answers.
  const was = student || teaching ? { workDesc: mine?.workDesc } : undefined
  // The heading divides all responses by the number of students presentOr yields, for which it is
  // told who has responded. The form is offered only while the work is active; afterwards the
  // responses can still be read. Its look stands after the spread so that it overrides the 'soft'
  // from posting. The third argument of the call, was, holds the text as this reader knew it: an
  // object with an undefined text means no response was seen, while undefined itself means that
  // the child isn't known here.
  return (
    <Thread
      title="Responses"
      count={`${responses.length}/${presentOr(Classyear.findOne(to.classID), ({ _id }) => responses.some(each => each.studentID === _id)).length}`}
      write={
        to.status === active && (
          <FormButton
            {...posting(props, 'response')}
            save={post => call('addClassworkRes', post, student, was)}
            label="Write Response"
            look={teaching ? 'soft' : 'primary'}
            icon={PenLine}
            title="Write Response"
            submit="Add Response"
            done={['success', 'Class work Response Posted']}
          >
            <p>Read by the teachers of the class and your own family.</p>
            <p>Note: You can submit response multiple times. The last submission will only be retained.</p>
            {mine && (
              <div>
                Until now: <Written of={mine.workDesc} />
              </div>
            )}
          </FormButton>
        )
      }
    >
      {readable.map(response => (
        <Named as="li" key={response._id} name={byline(response)}>
          <div class="flex items-center gap-2">
            <p class={`grow ${small}`}>Added by {byline(response)}</p>
            <Stars of={response.rating} />
            {teaching && to.mayFinish && <Rate of={response} />}
          </div>
          <Written of={response.workDesc} />
          {response.ratedEarlier && (
            <p class="font-medium text-sm text-warning">The response was changed after it was rated.</p>
          )}
        </Named>
      ))}
    </Thread>
  )
}

/**
 * The choices are strings, for the radio buttons; Rate turns the chosen one into a number before
 * it is stored.
 */
const ratings = ['0', '1', '2', '3', '4', '5'].map(value => ({ value, label: value }))
const askRating = asking.radio('Rating input!', ratings, {
  label: 'Give Rating(between 0 to 5):',
  missing: 'You need to give rating!',
})

/**
 * Shown for a response only when the reader is teaching and the work has mayFinish set.
 */
const Rate = ({ of }: { of: Work }) => (
  <ActionButton
    label="Rate"
    icon={Star}
    look="ghost"
    ask={askRating}
    run={async rating => {
      // The prop holds the text that was on screen when the dialog was opened, the cache the
      // latest one. If they differ, the rating would go to words the teacher has not read. A
      // response that has vanished from the cache gives undefined here and is refused as well.
      if (Classwork.findOne(of._id)?.workDesc !== of.workDesc)
        throw new Error('The response has just been changed. Please read it again first.')
      // '4' is stored as 4. The response as it was read goes along as the third argument.
      await Classwork.update(of._id, { set: { rating: Number(rating) } }, of)
    }}
    done={(_, rating) => ['Updated Rating!', `You gave: ${rating}`]}
  />
)
