import type { ComponentChildren } from 'preact'
import { config } from '../../core/service/config.ts'

/** A page of what holds for everybody who uses the service. */
export const LegalText = ({ title, children }: { title: string; children: ComponentChildren }) => (
  <article class="card-box mx-3 my-4 grid max-w-3xl gap-3 border border-base-300 p-5 text-lg sm:p-8 md:mx-auto [&_h2]:mt-3 [&_h2]:font-semibold [&_h2]:text-xl">
    <h1 class="text-center font-semibold text-2xl">{title}</h1>
    {children}
    <h2>Contact</h2>
    <p>
      Questions about this page? Ask your school, or write to{' '}
      <a class="link" href={`mailto:${config.supportMailAddress}`}>
        {config.supportMailAddress}
      </a>
      .
    </p>
  </article>
)

/** Under letters, so that people can name one. */
export const Points = ({ of }: { of: string[] }) => (
  <ol class="grid list-[lower-alpha] gap-1 pl-7">
    {of.map(point => (
      <li key={point}>{point}</li>
    ))}
  </ol>
)
