/*
 * Draws a row of cards, one for each main class, with three shortcuts on each: messages, study and
 * the home of the class. The caller passes the classes, and other types are filtered out first.
 * With no main class left, the section isn't drawn.
 */
import { Ellipsis, MessageSquare, NotebookPen } from 'lucide-preact'
import { withYear } from '../../contract/classes/years.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { school } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'
import { _ } from '../core/texts/index.ts'
import { orPlaceholder } from '../kit/Photo.tsx'
import { Tiles, tile } from '../kit/Tiles.tsx'
import { useClassPictures } from './classPictures.ts'
import type { OwnClass } from './people.ts'

/** The classes in which a person works, or a child is. Groups are behind the home's "Groups/class". */
export function TopHeaderClass({ classes = [] }: { classes?: OwnClass[] }) {
  const main = classes.filter(each => each.type === 'Main')
  // Has to stay above the early return, as hooks must run at every render, also when there is no
  // class to show.
  const pictureOf = useClassPictures(main)
  if (!main.length) return null
  // The school's current year is added as one more entry, so withYear is given it beside the years
  // of the classes even if no class belongs to it.
  const years = [...main, { year: school()?.currYear }]
  return (
    <section class="grid grid-cols-1 gap-2">
      <h2 class="home-heading">Classes/Groups</h2>
      <div class="flex gap-2.5 overflow-x-auto p-px">
        {main.map(each => (
          <article
            key={each.id}
            class="card-box w-75 max-w-full shrink-0 grow p-3 [&_.tiles]:grid-cols-3"
            aria-label={withYear(each.desc, each, years)}
          >
            <h3 class="mb-2 flex items-center gap-2 font-semibold text-sm">
              <img
                src={pictureOf(each.type, each.classbadgeId)}
                alt=""
                class="size-6 shrink-0 object-contain"
                onError={orPlaceholder}
              />
              {withYear(each.desc, each, years)}
            </h3>
            <TopHeaderClassMenu of={each} />
          </article>
        ))}
      </div>
    </section>
  )
}

/**
 * The student goes along in each of the three links, so that the page opened from a child's class
 * knows which child is meant. For a person's own class it may be undefined. The study tile depends
 * on two features of this class, homeworkNotes and todayInClass, and either of them is enough.
 */
function TopHeaderClassMenu({ of: { id, studentId: student } }: { of: OwnClass }) {
  return (
    <Tiles
      of={[
        tile(MessageSquare, linkTo('/msglistclsMain/:x', 'Clear', { class: id, student }), [
          _('schlHomeTile_44', 'Group/Class'),
          _('clsHomeTile_18', 'Messages'),
        ]),
        tile(
          NotebookPen,
          linkTo('/clsGroup', { class: id, student }),
          [_('schlHomeTile_45', 'HW/CW'), _('schlHomeTile_39', 'Study')],
          shows('homeworkNotes', { class: id }) || shows('todayInClass', { class: id }),
        ),
        tile(Ellipsis, linkTo('/clsHome/:id', id, { student }), [
          _('schlHomeTile_47', 'More'),
          _('schlHomeTile_34', 'options'),
        ]),
      ]}
    />
  )
}
