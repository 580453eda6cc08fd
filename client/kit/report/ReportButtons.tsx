import type { ComponentChildren } from 'preact'

/** What runs a page's reports, under its title. On a phone each button has a line, or as many as its label needs. */
export const ReportButtons = ({ children }: { children: ComponentChildren }) => (
  <div class="flex flex-wrap gap-2 [&>.btn]:py-1.5 max-sm:[&>.btn]:w-full">{children}</div>
)
