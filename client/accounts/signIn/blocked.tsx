/**
 * Tells in fixed text that access is blocked and whom to ask, with no input and no link onward.
 */
export default function Blocked() {
  return (
    <section class="mx-auto grid max-w-sm gap-3 px-5 py-16 text-center">
      <h1 class="font-semibold text-2xl">Note!</h1>
      <p>Access to Application has been blocked</p>
      <p>Contact your school to get more information</p>
      <p class="text-base-content/60 text-xs">Powered by ORBILANE</p>
    </section>
  )
}
