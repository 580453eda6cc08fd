/*
 * Lays out a page for a single report, with the buttons that run it above its result; `wide`
 * stands after the spread props, so a caller can't turn it off.
 */
import type { ComponentChildren, ComponentProps } from 'preact'
import { Page } from '../Page.tsx'
import { ReportButtons } from './ReportButtons.tsx'
import { ReportResult } from './ReportResult.tsx'

type Props<T> = Omit<ComponentProps<typeof Page>, 'children'> &
  Pick<ComponentProps<typeof ReportResult<T>>, 'of' | 'children'> & {
    /** What runs it. */
    buttons: ComponentChildren
  }

/** A page that is about one report. */
export const ReportPage = <T,>({ of, children, buttons, ...page }: Props<T>) => (
  <Page {...page} wide>
    <ReportButtons>{buttons}</ReportButtons>
    <ReportResult of={of}>{children}</ReportResult>
  </Page>
)
