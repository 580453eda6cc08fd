import { holds, management, type Role } from '../../contract/access.ts'
import { librarians } from '../../contract/library/roles.ts'
import { counsellors } from '../../contract/wellbeing/roles.ts'
import { roles } from '../core/person/session.ts'
import { menuPage, type Words } from '../kit/MenuPage.tsx'

/** The areas of school administration: whose work each is, and the page that leads on. */
export const areas: [heldBy: readonly Role[], words: Words, to: string][] = [
  [['super-admin'], 'otherMenu_0', '/msadm'],
  [['admin'], 'otherMenu_1', '/minst'],
  [['admin'], 'otherMenu_2', '/maccess'],
  [['admin'], 'otherMenu_3', '/mweb'],
  [management, 'otherMenu_4', '/mrep'],
  [counsellors, ['Happy/Covid', 'Happiness and Health data capture and management'], '/mhappy'],
  [['gpsadmin', 'schoolmgmt'], 'otherMenu_5', '/mmaps'],
  [['finance'], 'otherMenu_6', '/mfee'],
  [['inventory'], 'otherMenu_7', '/minv'],
  [['admin'], 'otherMenu_8', '/mjob'],
  [['leaveappr'], 'otherMenu_9', '/mleav'],
  [['attendancestd'], 'otherMenu_10', '/mStdleav'],
  [['admissions'], 'otherMenu_11', '/madm'],
  [['admin'], 'otherMenu_12', '/mrew'],
  [['attendancestd'], 'otherMenu_13', '/mattend'],
  [['attendanceemp'], 'otherMenu_14', '/staffAttendance'],
  [['tailor'], 'otherMenu_15', '/muniform'],
  [management, 'otherMenu_16', '/mtag'],
  [management, 'otherMenu_17', '/imggalupdt'],
  [management, 'otherMenu_18', '/menuinfirm'],
  [management, 'otherMenu_19', '/ptmschool'],
  [management, ['Gate Register', 'Gate Register entry'], '/gateRec'],
  [librarians, ['Library', 'Manage School Library online'], '/mlibrary'],
]

/** The way into administration: everybody sees the areas that are theirs. */
export default menuPage('Welcome', 'Admin Menu', () => ({
  entries: areas.flatMap(([heldBy, ...entry]) => (holds(roles.value, heldBy) ? [entry] : [])),
}))
