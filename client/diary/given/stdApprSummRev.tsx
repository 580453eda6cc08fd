/*
 * Draws the summary with reviews ahead of badges and awards.
 */
import { Summary, type SummaryOf } from './Summary.tsx'

export default (of: SummaryOf) => <Summary of={of} order={['appr', 'bdg', 'reco']} />
