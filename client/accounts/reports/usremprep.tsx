/*
 * The shared school report screen for staff, bound to the service method usremprep.
 */
import { schoolReport } from './AccessReport.tsx'

export default schoolReport('Staff User Id Access Report', 'usremprep')
