/*
 * A staff variant of the work page, differing in its title.
 */
import { workPage } from './WorkPage.tsx'

export default workPage('Vazidudez Detail', { forStaff: true })
