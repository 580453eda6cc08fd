import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Uniform Management', 'Menu', () => [
  entry(
    [
      _('menuUniform_1', 'Uniform Codes'),
      _('menuUniform_1t', 'Create codes for different types of Uniforms to manage Uniforms'),
    ],
    '/uniformcode',
  ),
  entry(
    [
      _('menuUniform_2', 'Uniforms Information'),
      _('menuUniform_2t', 'Notice board for sharing with Parents the Uniform for the academic year'),
    ],
    '/schooldress',
  ),
  entry(
    [_('menuUniform_3', 'Uniforms Order Status'), _('menuUniform_3t', 'Check the Uniform request from the parents')],
    '/dressrep',
  ),
  entry(
    [
      _('menuUniform_4', 'Uniforms Order Management'),
      _('menuUniform_4t', 'Update the Uniform order request from the parents'),
    ],
    '/dressmgmt',
  ),
  entry(
    [
      _('menuUniform_5', 'Measurement Status'),
      _('menuUniform_5t', 'Check the status of measurements taken for the students'),
    ],
    '/measurerep',
  ),
  entry(
    [
      _('menuUniform_6', 'Measurement Management'),
      _('menuUniform_6t', 'Centrally check the Measurement taken for students and update it if needed'),
    ],
    '/measuremgmt',
  ),
])
