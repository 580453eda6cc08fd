/*
 * Binds the shared form loader to ImagesC1 for adding repository files.
 */
import { ImagesC1 } from '../../core/service/caches.ts'
import { loadForm } from '../../people/index.ts'

export const InsertForm = loadForm('School -  Insert to Local Repository', ImagesC1, 'Image')
