/*
 * Draws a fixed notice with a picture, and leaves it to orPlaceholder when that picture can't be
 * loaded.
 */
import { orPlaceholder } from '../kit/Photo.tsx'

/** Shown where nothing can be reached. */
export default function NoConnection() {
  return (
    <section class="grid justify-items-center gap-4 px-5 py-12 text-center">
      <h1 class="font-semibold text-2xl">Whoops!</h1>
      <img src="/nointernet_2x_1x.png" alt="There is no connection" class="min-w-25" onError={orPlaceholder} />
    </section>
  )
}
