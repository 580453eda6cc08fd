/*
 * Draws the classes, contacts and family pictures of a student, in full or in a brief form that
 * leaves out whatever concerns the office. For those with the management right, it also lets them
 * decide on proposed contact changes, settle whose a user id is, and end or restore a person's
 * access. These actions share a pattern: ask puts the questions and returns an answer, and run
 * uses that answer to store or to call the server, so a refused question changes nothing. The
 * student's record is passed down whole, and contacts and proposals are compared by object
 * identity, so they must come from that same record and not from copies.
 */
import { Check, Phone, X } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { management } from '../../../contract/access.ts'
import { fromWhen } from '../../../contract/classes/years.ts'
import type { StoredFile } from '../../../contract/fields.ts'
import { changesOf, ownersAmong } from '../../../contract/people/contacts.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { reachOf } from '../../../contract/people/reach.ts'
import type { ContactSchema, Proposal, Student as StudentRecord } from '../../../contract/people/student.ts'
import { withheld } from '../../../contract/words.ts'
import { askOwners, choosingOwner } from '../../accounts/index.ts'
import { isStaff } from '../../core/person/acting.ts'
import { allowed } from '../../core/person/session.ts'
import { aurl } from '../../core/school/helpers.ts'
import { Student } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Details } from '../../kit/Details.tsx'
import { showLarge } from '../../kit/files/lightbox.ts'
import { Card } from '../../kit/Page.tsx'
import { orPlaceholder, Photo } from '../../kit/Photo.tsx'
import { Table } from '../../kit/Table.tsx'
import { useStillIn } from '../StillIn.tsx'
import { UserIds } from '../UserIds.tsx'
import { showsContacts } from '../withheld.ts'
import { askFamily } from './askFamily.ts'

// What a student's page and the brief panel have in common

export const StudentClasses = ({ of: { studentName, currClasses = [] } }: { of: StudentRecord }) => (
  <Card title={`${_('stdInfo_36', 'Classes and Groups of')} ${studentCalled({ studentName })}`}>
    <Table
      rows={currClasses.filter(each => isStaff() || !each.showHide)}
      empty={_('stdInfo_43', 'Not associated with any class or group.')}
      columns={[
        [
          _('stdInfo_37', 'Group/Class'),
          each => [each.cls, each.classDescription, fromWhen(each.from)].filter(Boolean).join(' - '),
        ],
        [_('stdInfo_38', 'Year'), each => each.year],
        [_('stdInfo_39', 'Type'), each => each.type],
        [
          [_('stdInfo_40', 'Status'), _('stdInfo_41', 'of'), _('stdInfo_42', 'Class')].join(' '),
          each => (each.status ? 'Active' : 'InActive'),
        ],
      ]}
    />
  </Card>
)

/**
 * With brief set, the proposals, the user ids, the access buttons and the family card are all left
 * out. The notice that access has ended stays in both forms, because it matters to whoever is
 * about to contact the person.
 */
export function ParentsAndFamily({ of, brief }: { of: StudentRecord; brief?: boolean }) {
  const { contact = [], familypicture_url = [] } = of
  // Emptied here, not just hidden below, so that leafing through the pictures in the brief form
  // doesn't lead to family photos that aren't on view.
  const family = brief ? [] : familypicture_url
  // All pictures are one set to leaf through.
  const pictures = [
    ...contact.flatMap(each => titled(_('stdInfo_51', 'Parent Photo'), each.picture_url)),
    ...titled(_('stdInfo_52', 'Family Photo'), family),
  ]
  // The index is looked up by src in the joint list, where the parents' pictures come first. With
  // one parent photo, the second family photo opens at index 2.
  const show = (src: string) =>
    void showLarge(
      pictures,
      pictures.findIndex(each => each.src === src),
    )
  return (
    <>
      <Card title={_('stdInfo_44', 'Parent Details')}>
        {!brief && of.proposals?.map(each => <Proposed key={each.userId} of={of} proposal={each} />)}
        <div class="grid gap-5 sm:grid-cols-2">
          {contact.map((each, index) => (
            <Parent key={index} of={each} brief={brief} known={showsContacts(of._id)} onShow={show}>
              {of.accessEnded?.includes(each._id!) && <Badge tone="bad">Access has ended</Badge>}
              {!brief && allowed(management) && <Access student={of} of={each} />}
            </Parent>
          ))}
        </div>
        {!brief && <FamilyIds student={of} owner="" label="Other user ids" />}
      </Card>
      {!brief && (
        <Card title={_('stdInfo_52', 'Family Photo')}>
          <Pictures of={family} title={_('stdInfo_52', 'Family Photo')} size="h-50 max-w-full" onShow={show} />
        </Card>
      )}
    </>
  )
}

/** The office decides on it; the others who keep the contacts see that it waits. */
function Proposed({ of, proposal }: { of: StudentRecord; proposal: Proposal }) {
  // Taking out by and userId leaves in wanted just the fields that would be written to the
  // student. Those two describe the proposal and must not end up in the record.
  const { by, userId, ...wanted } = proposal
  // The list without this one proposal, found by identity, so other people's proposals survive.
  // Both buttons store it: Confirm in the same change as the contacts, so that no accepted
  // proposal stays behind, and Decline by itself.
  const proposals = of.proposals!.filter(each => each !== proposal)
  // Shared by the notice and the Confirm button: ask is given the record as it would be after the
  // change, and answered adds the replies to what is stored. Confirm then goes through askFamily,
  // whose result is the function that run calls.
  const stillIn = useStillIn(of)
  return (
    <div class="alert alert-warning alert-soft alert-vertical sm:alert-horizontal mb-4 text-left">
      <div>
        <p>{by} wants to change the contacts. They stay as they are until the school’s office confirms it.</p>
        <ul class="mt-2 list-disc pl-5">
          {changesOf(of, proposal).map(change => (
            <li key={change}>{change}</li>
          ))}
        </ul>
        {stillIn.ask(() => ({ ...of, ...wanted }))}
      </div>
      {allowed(management) && (
        <div class="flex gap-2">
          <ActionButton
            look="soft"
            icon={Check}
            label="Confirm"
            ask={async () =>
              (await asking.sure('The school goes by the changed contacts from now on.', 'Yes')()) &&
              (await askFamily(of, stillIn.answered({ set: { ...wanted, proposals } })))
            }
            run={store => store()}
            done="The contacts are changed."
            toast
          />
          <ActionButton
            look="ghost"
            icon={X}
            label="Decline"
            ask={asking.sure('The contacts stay as they are.', 'Yes')}
            // Somebody may change them again while the question is open.
            run={() => Student.update(of._id, { set: { proposals } }, of)}
            done="The contacts stay as they are."
            toast
          />
        </div>
      )}
    </div>
  )
}

/** The user ids of one contact. The office can correct whose they are: messages are signed by that person. */
function FamilyIds({ student, owner, label }: { student: StudentRecord; owner: string; label?: string }) {
  // The match on type is exact. A record without idWithAccess gives an empty list, and then no
  // buttons.
  const ids = student.idWithAccess?.filter(each => each.type === owner) ?? []
  // Each id gets its own button, keyed by userId. choosingOwner receives the id's fields together
  // with those from ownersAmong, and the latter win where names coincide.
  return (
    <>
      <UserIds of={ids} label={label} />
      {ids.map(id => (
        <ActionButton
          key={id.userId}
          look="ghost"
          label={`Who uses ${id.username}?`}
          {...choosingOwner({ ...id, ...ownersAmong(student) })}
        />
      ))}
    </>
  )
}

/** Lets the office end the access of a person, and give it again. */
function Access({ student, of }: { student: StudentRecord; of: ContactSchema }) {
  // From here on, id means the contact and _id, taken from the student below, means the child.
  // Mixing them up would aim the calls at the wrong record.
  const { _id: id = '', name = 'This person' } = of
  const { _id, accessEnded = [], contact = [] } = student
  // Decides which of the two buttons is shown. A person whose access has ended can only be given
  // it back, so it can't be ended twice from here.
  if (accessEnded.includes(id))
    return (
      <ActionButton
        look="ghost"
        label="Give access again"
        ask={asking.sure(`${name} gets the school’s messages again, and sees what he or she saw before.`)}
        // A colleague may have ended another's while the question was open.
        run={() => {
          // Read from the cache at the moment of running, because the accessEnded from the render
          // may be out of date by then.
          const ended = Student.findOne(_id)?.accessEnded ?? []
          // The list is replaced as a whole. If it now holds a and b, and a gets access again, b
          // is written back; with the older list, b could have been lost.
          return Student.update(_id, { set: { accessEnded: ended.filter(each => each !== id) } })
        }}
        done={`${name} has access again.`}
        toast
      />
    )
  return (
    <div class="flex flex-wrap items-center gap-2">
      <FamilyIds student={student} owner={id} />
      <ActionButton
        look="ghost"
        class="text-error"
        label="End access"
        ask={async () => {
          // The ways in which the rest of the family can be reached. Leaving out this contact by
          // identity works because ParentsAndFamily passes the very object from the student's
          // list.
          const others = reachOf(contact.filter(each => each !== of))
          // What this person has in common with the others. If one parent has numbers 1 and 2 and
          // the other has 2 and 3, only 2 is shared, and the warning names it.
          const shared = reachOf([of]).filter(way => others.includes(way))
          // User ids of the child itself, recognised by a type equal to the student's _id.
          // Returning an empty array from flatMap drops the rest.
          const childs = student.idWithAccess?.flatMap(each => (each.type === _id ? each.username : [])) ?? []
          const open = childs.length
            ? ` ${childs.join(', ')}, the child’s own user id, stays open to whoever knows its password: please have that changed too.`
            : ''
          // Put together in any case, but used in the question only if shared has entries;
          // otherwise the sentence would name nothing.
          const lost = `Nothing goes to ${shared.join(', ')} any more, which others of the family use too: they need another one. `
          // The question tells the consequences before anything is done, and the optional
          // sentences stand at its start and end. It is built when the button is pressed, from the
          // record of the last render.
          const isSure = await asking.toDelete(
            `${shared.length ? lost : ''}${name} gets no messages and no codes any more, and sees nothing of ${studentCalled(student)} with an own user id; other children have pages of their own. The other parents are asked to change their passwords, which that person may know. Only the school can give the access again. User ids of which nobody knows whose they are open nothing until a code shows it, or the office says it.${open}`,
            'End access',
          )()
          // A refusal returns at once, and openOwners isn't called. After a yes, askOwners puts
          // its questions, and its answer reaches endAccess as owners.
          return isSure && askOwners(() => call('openOwners', _id))
        }}
        run={owners => call('endAccess', _id, id, owners)}
        done={`The access of ${name} has ended.`}
        toast
      />
    </div>
  )
}

const titled = (title: string, files: readonly StoredFile[] = []) => files.map(({ src }) => ({ src, title }))

/**
 * What a contact's card needs; the decisions on rights are made by ParentsAndFamily and come in
 * ready.
 */
interface ParentProps {
  of: ContactSchema
  /**
   * Drops the text about the parent, and the mail address too if the numbers are withheld.
   */
  brief?: boolean
  /** Whether the numbers are told. */
  known: boolean
  /**
   * Receives the stored src, by which the caller finds the picture in the joint list.
   */
  onShow: (src: string) => void
  /**
   * Drawn under the details. The card itself knows nothing of access or user ids.
   */
  children: ComponentChildren
}

/**
 * When the numbers are withheld, a single row says so under the mobile number, whether or not one
 * is recorded, and the phone row is dropped. When they are known, empty numbers have no row. The
 * mail address, if there is one, is missing only when the numbers are withheld and the form is
 * brief.
 */
const Parent = ({ of, brief, known, onShow, children }: ParentProps) => (
  <section class="grid content-start gap-3" aria-label={of.name}>
    {of.picture_url?.length ? (
      <Pictures of={of.picture_url} title={_('stdInfo_51', 'Parent Photo')} size="size-25" onShow={onShow} />
    ) : (
      <Photo of={undefined} name={of.name ?? ''} />
    )}
    <Details
      of={[
        [_('stdInfo_45', 'Contact Name'), of.name],
        [_('stdInfo_46', 'Relationship'), of.relation],
        !!of.aboutParent && !brief && [_('stdInfo_57', 'About Parent'), of.aboutParent],
        !known && [_('stdInfo_47', 'Mobile Number'), withheld],
        known && !!of.mobileNo && [_('stdInfo_47', 'Mobile Number'), <Numbers key="mobile" of={of.mobileNo} />],
        known && !!of.phoneNo && [_('stdInfo_48', 'Phone Number'), of.phoneNo],
        (known || !brief) && !!of.mailID && [_('stdInfo_49', 'Mail Id'), of.mailID],
        !!of.offAddress && [_('stdInfo_50', 'Office Address'), of.offAddress],
      ]}
    />
    {children}
  </section>
)

/** Telephone numbers, separated by commas, each to be called. */
const Numbers = ({ of }: { of: string }) => (
  <>
    {of.split(',').map(number => (
      <a
        key={number}
        class="btn btn-soft printed mb-1"
        href={`tel:${number.replace(/\s/g, '')}`}
        aria-label={`Call ${number}`}
      >
        <Phone size={16} /> {number}
      </a>
    ))}
  </>
)

/**
 * The same needs for a contact's pictures and the family's; only size and title differ between
 * them.
 */
interface PicturesProps {
  of: readonly StoredFile[] | undefined
  title: string
  size: string
  /**
   * Called with the stored src and not with the address from aurl; the search in the joint list
   * would fail on the latter.
   */
  onShow: (src: string) => void
}

/**
 * The default applies to undefined only. An empty list gets the placeholder, which is no button,
 * so onShow is never called without a picture.
 */
const Pictures = ({ of = [], title, size, onShow }: PicturesProps) => (
  <div class="flex flex-wrap gap-2">
    {of.map(({ src }) => (
      <button key={src} type="button" onClick={() => onShow(src)}>
        <img src={aurl(src)} alt={title} class={`rounded-field object-cover ${size}`} onError={orPlaceholder} />
      </button>
    ))}
    {!of.length && <img src="/no-pic.jpg" alt={`${title}: none yet`} class="size-25 rounded-field" />}
  </div>
)
