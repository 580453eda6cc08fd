import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('School', 'Menu', () => [
  entry('manageInstitute_1', '/school1'),
  entry('manageInstitute_2', '/school11'),
  entry('manageInstitute_3', '/teacher'),
  entry('manageInstitute_4', '/studentupdate'),
  entry('manageInstitute_5', '/classupdate'),
  entry(['Manage Department', 'Manage Department Master List'], '/schooldept'),
  entry(['Manage Location', 'Manage Location List and receivers at the location'], '/schoolloc'),
  entry('manageInstitute_6', '/schoolsubject'),
  entry('manageInstitute_7', '/schoolterm'),
  entry('manageInstitute_8', '/inputdata/9'),
  entry('manageInstitute_9', '/schooltime'),
  entry('manageInstitute_10', '/schoolbadge'),
  entry('manageInstitute_11', '/eventmgmt'),
  entry('manageInstitute_12', '/campaign'),
  entry('manageInstitute_13', '/inputdatamarks'),
  entry('manageInstitute_14', '/school3'),
  entry('manageInstitute_15', '/smsParams'),
  entry('manageInstitute_16', '/eventmng'),
])
