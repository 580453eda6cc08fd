/*
 * The form that adds pictures, inserting them into ImagesC.
 */
import { ImagesC } from '../../core/service/caches.ts'
import { loadForm } from './LoadForm.tsx'

export default loadForm('School Resources Repository - Image', ImagesC, 'Choose files')
