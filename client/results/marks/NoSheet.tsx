/*
 * Shows how the request for a marks sheet stands, with a way to choose another.
 */
import type { Asked } from '../../core/service/answers.ts'
import { _ } from '../../core/texts/index.ts'
import { Missing, WayTo } from '../../kit/states.tsx'

export const NoSheet = ({ of }: { of: Asked }) => (
  <Missing of={of}>
    {_('noData', 'No Data available')} <WayTo href="/inputResults">Choose a marks sheet</WayTo>
  </Missing>
)
