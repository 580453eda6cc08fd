/*
 * Builds the menu page for tags from six entries, each a key with the address that it opens.
 */
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Tags Management', 'Define Tags, Allocate to Students, Look at transactions', () => [
  entry('menuTag_1', '/inputdata/63'),
  entry('menuTag_2', '/inputdata/64'),
  entry('menuTag_3', '/idliststd'),
  entry('menuTag_4', '/idlistemp'),
  entry('menuTag_5', '/idreport1'),
  entry('menuTag_6', '/idreport2'),
])
