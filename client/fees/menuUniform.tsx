import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Uniform Management', 'Menu', () => [
  entry('menuUniform_1', '/uniformcode'),
  entry('menuUniform_2', '/schooldress'),
  entry('menuUniform_3', '/dressrep'),
  entry('menuUniform_4', '/dressmgmt'),
  entry('menuUniform_5', '/measurerep'),
  entry('menuUniform_6', '/measuremgmt'),
])
