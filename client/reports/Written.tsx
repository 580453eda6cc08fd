import type { Report } from '../core/work/reports.ts'
import { Gradually } from '../kit/Gradually.tsx'
import { Html } from '../kit/Html.tsx'
import { Card } from '../kit/Page.tsx'
import { ReportResult } from '../kit/report/ReportResult.tsx'
import { ScrollBox } from '../kit/ScrollBox.tsx'

/** A report that the service has written as markup. */
export const Written = ({ of }: { of: Report<string> }) => (
  <ReportResult of={of} quiet>
    {markup =>
      markup && (
        <Card>
          <ScrollBox label="Report" class="overflow-x-auto">
            <Sections of={markup} />
          </ScrollBox>
        </Card>
      )
    }
  </ReportResult>
)

/** Laid out only when it comes near. */
const later = 'mt-4 [contain-intrinsic-block-size:auto_60rem] [content-visibility:auto]'

/** One after the other: to sanitise and lay out all classes of a large school at once holds the page for seconds. */
function Sections({ of }: { of: string }) {
  return (
    <Gradually key={of} step={1}>
      {of.split(/(?<=<\/table>)(?=<h3>|<table>)/).map((section, place) => (
        <Html key={place} of={section} class={`text-sm ${place ? later : ''}`} />
      ))}
    </Gradually>
  )
}
