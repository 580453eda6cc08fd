/*
 * The form that adds files other than pictures, to ImagesC1.
 */
import { ImagesC1 } from '../../core/service/caches.ts'
import { loadForm } from './LoadForm.tsx'

export default loadForm('School Resources Repository - Non Image', ImagesC1, 'Choose Resources')
