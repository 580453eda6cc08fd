/*
 * The shared school report screen for usrstdrep, whose delete controls list names parted by
 * commas.
 */
import { schoolReport } from './AccessReport.tsx'

export default schoolReport('Student/Parent Access Report', 'usrstdrep')
