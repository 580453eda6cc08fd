import type { ComponentChildren } from 'preact'
import { Html } from '../Html.tsx'
import { Card } from '../Page.tsx'
import { ScrollBox } from '../ScrollBox.tsx'

/** A report that the service has written as markup, and what can be done with it. */
export const Written = ({ of, children }: { of: string; children?: ComponentChildren }) => (
  <Card>
    <ScrollBox label="Report" class="max-h-[70dvh] print:max-h-none">
      {/* As wide as its widest table, so that all columns can be reached. Where few fit, each is wide enough to read. */}
      <div class="w-max min-w-full lg:w-min print:w-auto">
        <Html
          of={of}
          class="text-sm sm:[&_table]:w-full not-print:max-lg:[&_td]:max-w-60 not-print:max-lg:[&_td]:wrap-break-word [&_tfoot]:font-semibold"
        />
      </div>
    </ScrollBox>
    {children}
  </Card>
)
