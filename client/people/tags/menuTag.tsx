import { menuPage } from '../../kit/MenuPage.tsx'

export default menuPage('Tags Management', 'Define Tags, Allocate to Students, Look at transactions', () => [
  ['menuTag_1', '/inputdata/63'],
  ['menuTag_2', '/inputdata/64'],
  ['menuTag_3', '/idliststd'],
  ['menuTag_4', '/idlistemp'],
  ['menuTag_5', '/idreport1'],
  ['menuTag_6', '/idreport2'],
])
