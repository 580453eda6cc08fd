import type { Saying } from '../core/work/notices.ts'
import { saving } from '../kit/form/saving.ts'

/** What the forms of this feature say when they are saved, and when they aren't. */
export const saying = (done: Saying) => ({
  done,
  failed: saving.failed,
})
