/*
 * Builds the menus of the top bar from the groups that each feature's menu file supplies, plus two
 * lists written here. The menu files are loaded eagerly into one table, from which groups are
 * fetched by file name. Groups for Reports, Options and Institute pass a check of roles and
 * features, while the class menu has its own condition. What remains is turned into bar entries,
 * and a menu without groups is dropped.
 */
import { admin, holds } from '../../contract/access.ts'
import { acting } from '../core/person/acting.ts'
import { mayRunClass, roles } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { shows } from '../core/school/features.ts'
import { formatcls } from '../core/school/helpers.ts'
import { barEntries, type MenuGroup, type menuPage } from '../kit/MenuPage.tsx'

/** Each feature has its menu in a file of its own, for the page of that name and for the top bar. */
const menus = import.meta.glob<ReturnType<typeof menuPage>>(['../*/**/menu*.tsx', '!../*/menuAdmin.tsx'], {
  eager: true,
  import: 'default',
})
/**
 * The name must match a loaded file, as in 'menuFee' for a path ending in '/menuFee.tsx'. The
 * assertion hides a miss from the type checker, so a misspelt name throws when the menus are
 * built.
 */
const of = (name: string) =>
  Object.entries(menus)
    .find(([file]) => file.endsWith(`/${name}.tsx`))![1]
    .groups()

const office = (): MenuGroup[] => [
  ...['menuLibrary', 'menuJob', 'menuAttend', 'menuHappy'].flatMap(of),
  {
    entries: [
      [undefined, '/schlresSearch', 'Doc Resources'],
      [undefined, '/schlQuizSearch', 'Quiz Resources'],
    ],
  },
  ...['menuWebsite', 'menuGPS', 'menuAccess', 'menuFee', 'menuAdm', 'menuLeav'].flatMap(of),
  {
    title: 'Photo/Video/Resources',
    entries: [
      [undefined, '/photoloader', 'Photo Loader'],
      [undefined, '/resupd2', 'Image Repo'],
      [undefined, '/resupd3', 'Non Image Repo'],
      [undefined, '/resupd5', 'Resources'],
      [undefined, '/resourceloader', 'Batch load Resources'],
    ],
  },
  ...['menuReward', 'menuInv', 'menuUniform', 'menuTag'].flatMap(of),
  {
    title: 'PTM',
    entries: [
      [undefined, '/ptmschool', 'PTM Management'],
      [undefined, '/ptmstd', 'PTM Student rep'],
    ],
  },
]

/**
 * A group that names no holder is for admins, and one that names no feature skips the feature
 * check.
 */
const found = (groups: readonly MenuGroup[]) =>
  groups.filter(({ heldBy = admin, shownBy }) => holds(roles.value, heldBy) && (!shownBy || shows(shownBy)))

function ofClass(): MenuGroup[] {
  // Both conditions must hold: the class is one this person may run, and the person acts as a
  // teacher or holds an admin role.
  if (!mayRunClass(state.class) || (acting.value !== 'Teacher' && !holds(roles.value, admin))) return []
  // Only the first group, at index 0, has its title replaced; it is copied so that the menu file's
  // own object isn't changed.
  return of('menuGroup').map((group, i) => (i ? group : { ...group, title: `${formatcls()} Menu` }))
}

/** The menus of the top bar, with what the person at this device finds in them. */
export function officeMenus() {
  const menus = {
    Reports: found(of('menuReports')),
    'Group Menu': ofClass(),
    Options: found(office()),
    Institute: found(of('menuSchool')),
  }
  return Object.entries(menus).flatMap(([name, all]) => {
    const groups = all.map(group => ({ title: group.title, entries: barEntries(group) }))
    return groups.length ? [{ name, groups: groups.filter(({ entries }) => entries.length) }] : []
  })
}
