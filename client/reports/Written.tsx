import type { Report } from '../core/work/reports.ts'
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
            <Html of={markup} class="text-sm" />
          </ScrollBox>
        </Card>
      )
    }
  </ReportResult>
)
