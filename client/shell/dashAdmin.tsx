import { holds } from '../../contract/access.ts'
import { roles } from '../core/person/session.ts'
import { menuPage } from '../kit/MenuPage.tsx'
import { menuMain } from './menuMain.ts'

/** The way into administration: everybody sees the areas that are theirs. */
export default menuPage('Welcome', 'Admin Menu', () =>
  menuMain.map(([heldBy, ...entry]) => [...entry, holds(roles.value, heldBy)]),
)
