import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Uniform Management', 'Menu', () => [
  ['menuUniform_1', '/uniformcode'],
  ['menuUniform_2', '/schooldress'],
  ['menuUniform_3', '/dressrep'],
  ['menuUniform_4', '/dressmgmt'],
  ['menuUniform_5', '/measurerep'],
  ['menuUniform_6', '/measuremgmt'],
])
