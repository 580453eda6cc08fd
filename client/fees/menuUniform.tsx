import { type MenuGroup, menuPage } from '../kit/MenuPage.tsx'

/** Also for the top bar. */
export const groups = (): MenuGroup[] => [
  {
    title: 'Uniform',
    entries: [
      ['menuUniform_1', '/uniformcode', 'Uniform Codes'],
      ['menuUniform_2', '/schooldress', 'Uniform Information'],
      ['menuUniform_3', '/dressrep', 'Uniform Order Status'],
      ['menuUniform_4', '/dressmgmt', 'Uniform Order Mgmt'],
      ['menuUniform_5', '/measurerep', 'Measurement Status'],
      ['menuUniform_6', '/measuremgmt', 'Measurement Mgmt'],
    ],
  },
]

export default menuPage('Uniform Management', 'Menu', groups)
