/*
 * Draws people as cards with details or as smaller tiles, and lays out the list around them.
 * `studentAsPerson` brings a student into the shape of `Person`, which card, tile, badges and
 * signs read without knowing whom it came from. The shared `asCards` sets the columns in `People`
 * and is turned over by `CardsSwitch`, while the choice between card and tile is left to whoever
 * passes the children.
 */
import { Mars, Phone, SquarePlus, ToggleLeft, ToggleRight, Venus } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { datedNames } from '../../contract/classes/years.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { personal } from '../core/person/state.ts'
import { aurl, chkeqgender } from '../core/school/helpers.ts'
import { _ } from '../core/texts/index.ts'
import { FaceButton } from '../kit/ActionButton.tsx'
import { Badge, Points } from '../kit/Badge.tsx'
import { Details, type Line } from '../kit/Details.tsx'
import { Gradually } from '../kit/Gradually.tsx'
import { Card } from '../kit/Page.tsx'
import { orPlaceholder, Photo } from '../kit/Photo.tsx'
import { Table } from '../kit/Table.tsx'
import { currentBadges } from './Achievements.tsx'
import { needsIn } from './withheld.ts'

// What the lists of students and employees are made of

interface Worn {
  badgeUrl?: string
  badgeDesc?: string
}

/**
 * Only the name is required. `gone` and `from` also take false, so that a caller can fill them
 * with a condition and `&&`.
 */
export interface Person {
  name: string
  photo?: string
  points?: number
  /** Stands under the name. */
  does?: string
  badges?: readonly Worn[]
  gender?: string
  specialNeeds?: boolean
  phone?: string
  /** Says in a word that the person is no longer here. */
  gone?: string | false
  /** "from 04-Jan-27", of who is yet to come. */
  from?: string | false | undefined
}

/**
 * The badge of the house comes first, if it has an id, followed by those whose `expDt` still lies
 * ahead. Phone, `gone` and `from` aren't filled in here, so a caller who wants them shown has to
 * add them.
 */
export const studentAsPerson = (of: Partial<Student>): Person => ({
  name: studentCalled(of),
  photo: of.picture,
  points: of.points,
  badges: [...(of.house?.badgeId ? [of.house] : []), ...currentBadges(of.currBadges)],
  gender: of.gender,
  specialNeeds: needsIn(of)?.any,
})

/**
 * Values may be undefined here, as no line is left out at this point.
 */
export const studentLines = (of: Student): Line[] => [
  [_('schlStdlist_2', 'Student ID'), of.studentID],
  [_('schlStdlist_3', 'Admission No'), of.admissionNo],
  [_('schlStdlist_5', 'Class/Group'), datedNames(of.currClasses)],
  [_('schlStdlist_6', 'About'), of.aboutYou],
  [_('schlStdlist_7', 'Hobbies & Interest'), of.yourInterests],
]

interface Props {
  of: Person
  /**
   * False stands for a line that doesn't apply.
   */
  lines?: readonly (Line | false)[]
  actions?: ComponentChildren
  children?: ComponentChildren
}

/**
 * The footer's `mt-auto` pushes signs and actions to the bottom, so they stay level in a row of
 * cards with more and fewer lines.
 */
export const PersonCard = ({ of, lines = [], actions, children }: Props) => (
  <article class="card-box wrap-anywhere flex flex-col gap-3" aria-label={of.name}>
    <header class="flex items-center gap-3">
      <Photo of={of.photo} name={of.name} class="size-14 rounded-full" />
      <div class="grid gap-1">
        <h2 class="font-semibold">
          {of.name} <Points of={of.points} />
        </h2>
        {of.does && <p class="text-base-content/70 text-sm">{of.does}</p>}
        <Badges of={of.badges} />
      </div>
    </header>
    <Details of={lines} sparse />
    {children}
    <footer class="mt-auto -mr-2 -mb-2 flex flex-wrap items-center justify-between">
      <Signs of={of} />
      <div class="ml-auto flex">{actions}</div>
    </footer>
  </article>
)

/** A person in little room. With `onOpen` all of it can be pressed. */
export const PersonTile = ({ of, actions, onOpen }: Pick<Props, 'of' | 'actions'> & { onOpen?: () => void }) => (
  <article
    class="card-box wrap-anywhere relative flex flex-col items-center gap-1.5 p-3 text-center"
    aria-label={of.name}
  >
    <Photo of={of.photo} name={of.name} class="size-16 rounded-full" />
    <h2 class="font-medium text-sm">
      {onOpen ? (
        <button type="button" class="cursor-pointer after:absolute after:inset-0" onClick={onOpen}>
          {of.name}
        </button>
      ) : (
        of.name
      )}
    </h2>
    {of.does && <p class="text-base-content/70 text-xs">{of.does}</p>}
    <div class="flex flex-wrap items-center justify-center gap-1.5">
      <Points of={of.points} />
      <Badges of={of.badges} />
      <Signs of={onOpen ? { name: of.name, gone: of.gone, from: of.from } : of} />
    </div>
    {actions && <div class="mt-auto flex flex-wrap justify-center">{actions}</div>}
  </article>
)

/**
 * Without badges the element has no children, and `empty:hidden` then takes it out of the layout
 * together with its gap. The index is the key, since two badges may share picture and text.
 */
const Badges = ({ of = [] }: { of: Person['badges'] }) => (
  <div class="flex flex-wrap gap-1 empty:hidden">
    {of.map(({ badgeUrl, badgeDesc = '' }, index) => (
      <img key={index} src={aurl(badgeUrl)} alt={badgeDesc} title={badgeDesc} class="size-6" onError={orPlaceholder} />
    ))}
  </div>
)

/**
 * Each sign shows only where its value is given. A tile that can be pressed passes just name,
 * `gone` and `from`, which keeps the link for calling from lying beneath the button stretched over
 * the whole tile. White space is taken out of the number, so '020 123 45' is dialled as
 * 'tel:02012345'.
 */
const Signs = ({ of: { name, gender, specialNeeds, phone, gone, from } }: { of: Person }) => (
  <div class="flex items-center gap-2 text-base-content/70 empty:hidden">
    {chkeqgender(gender, 'M') && <Mars size={18} role="img" aria-label="Male" />}
    {chkeqgender(gender, 'F') && <Venus size={18} role="img" aria-label="Female" />}
    {specialNeeds && <SquarePlus size={18} class="text-error" role="img" aria-label="Special needs" />}
    {gone && <Badge tone="bad">{gone}</Badge>}
    {from && <Badge>{from}</Badge>}
    {phone && (
      <a class="btn btn-ghost btn-square" href={`tel:${phone.replace(/\s/g, '')}`} aria-label={`Call ${name}`}>
        <Phone size={18} />
      </a>
    )}
  </div>
)

/** How the person likes to see people, on all pages. */
export const asCards = personal(false)

/** Holds the people of a class: cards, or tiles with the photos. Of a large group only those in view are laid out. */
export const People = ({ children }: { children: ComponentChildren }) => (
  <div
    class={`grid gap-3 *:[contain-intrinsic-size:auto_12rem] *:[content-visibility:auto] ${asCards.value ? 'grid-cols-[repeat(auto-fill,minmax(min(19rem,100%),1fr))]' : 'grid-cols-[repeat(auto-fill,minmax(9.5rem,1fr))]'}`}
  >
    <Gradually key={asCards.value ? 'cards' : 'tiles'} step={30}>
      {children}
    </Gradually>
  </div>
)

export const CardsSwitch = () => (
  <FaceButton
    look="soft"
    icon={asCards.value ? ToggleRight : ToggleLeft}
    label="Collapse/Expand"
    onClick={() => {
      // `People` uses this value for the key of `Gradually`, so turning it over mounts the list
      // anew and the filling starts from the beginning.
      asCards.value = !asCards.value
    }}
  />
)

/**
 * Read by place: ['S12', 40, 'Somebody'] fills the columns 'Id' and 'Points' and the last one,
 * whose heading is `names`. The rows are drawn as they come, without sorting or cutting, so order
 * and number are up to whoever passes them.
 */
type Star = [id: string, points: number, name: string]

/** Those with the most points; nothing while there are none. */
export const SuperStars = ({ of = [], names }: { of: Star[] | undefined; names: string }) =>
  of.length ? (
    <Card title="Super Stars(top 5)">
      <Table
        rows={of}
        columns={[
          ['Id', star => star[0]],
          ['Points', star => star[1]],
          [names, star => star[2]],
        ]}
      />
    </Card>
  ) : null
