import { Hammer } from 'lucide-preact'

/** Stands in for a screen that is still to come. */
export default function NotBuilt({ screen }: { screen: string }) {
  return (
    <section class="grid justify-items-center gap-3 px-5 py-16 text-center text-base-content/70">
      <Hammer size={32} />
      <p>
        This page is still to come: <b>{screen}</b>
      </p>
    </section>
  )
}
