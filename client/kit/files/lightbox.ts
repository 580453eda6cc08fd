import { bringNow } from '../../core/navigation/lateCode.ts'
import type { Media } from './media.ts'

/** Shows pictures and videos as large as the screen, beginning with one of them. */
export const showLarge = async (media: readonly Media[], first = 0) =>
  (await bringNow(() => import('./photoswipe.tsx')))?.open(media, first)
