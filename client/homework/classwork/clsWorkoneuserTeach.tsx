/*
 * The staff page of one work, built once on import.
 */
import { workPage } from './WorkPage.tsx'

export default workPage('Vazidudez Material Detail', { forStaff: true })
