import { ImagesC1 } from '../../core/caches.ts'
import { loadForm } from '../../people/index.ts'

export const InsertForm = loadForm('School -  Insert to Local Repository', ImagesC1, 'Image')
