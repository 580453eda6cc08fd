import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('School', 'Menu', () => [
  ['manageInstitute_1', '/school1'],
  ['manageInstitute_2', '/school11'],
  ['manageInstitute_3', '/teacher'],
  ['manageInstitute_4', '/studentupdate'],
  ['manageInstitute_5', '/classupdate'],
  [['Manage Department', 'Manage Department Master List'], '/schooldept'],
  [['Manage Location', 'Manage Location List and receivers at the location'], '/schoolloc'],
  ['manageInstitute_6', '/schoolsubject'],
  ['manageInstitute_7', '/schoolterm'],
  ['manageInstitute_8', '/inputdata/9'],
  ['manageInstitute_9', '/schooltime'],
  ['manageInstitute_10', '/schoolbadge'],
  ['manageInstitute_11', '/eventmgmt'],
  ['manageInstitute_12', '/campaign'],
  ['manageInstitute_13', '/inputdatamarks'],
  ['manageInstitute_14', '/school3'],
  ['manageInstitute_15', '/smsParams'],
  ['manageInstitute_16', '/eventmng'],
])
