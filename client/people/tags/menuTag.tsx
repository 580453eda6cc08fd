/*
 * Makes the menu page for tags. An entry holds a key or undefined, a route and mostly a label; the
 * two swipe reports come without a label.
 */
import { menuPage } from '../../kit/MenuPage.tsx'

export default menuPage('Tags Management', 'Define Tags, Allocate to Students, Look at transactions', () => ({
  title: 'Tags management',
  entries: [
    [undefined, '/idtracking', 'Tracking'],
    ['menuTag_1', '/inputdata/63', 'Student'],
    ['menuTag_2', '/inputdata/64', 'Staff'],
    ['menuTag_3', '/idliststd', 'Student List Report'],
    ['menuTag_4', '/idlistemp', 'Staff List Report'],
    [undefined, '/idtrackingjob', 'Update Jobs'],
    ['menuTag_5', '/idreport1'],
    ['menuTag_6', '/idreport2'],
  ],
}))
