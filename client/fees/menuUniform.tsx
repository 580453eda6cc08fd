/*
 * Builds the uniform menu from plain addresses; unlike the fee and inventory menus it names no
 * job, no holder and no setting that shows it.
 */
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Uniform Management', 'Menu', () => ({
  title: 'Uniform',
  entries: [
    ['menuUniform_1', '/uniformcode', 'Uniform Codes'],
    ['menuUniform_2', '/schooldress', 'Uniform Information'],
    ['menuUniform_3', '/dressrep', 'Uniform Order Status'],
    ['menuUniform_4', '/dressmgmt', 'Uniform Order Mgmt'],
    ['menuUniform_5', '/measurerep', 'Measurement Status'],
    ['menuUniform_6', '/measuremgmt', 'Measurement Mgmt'],
  ],
}))
