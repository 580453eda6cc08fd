/**
 * A workflow is a table of its steps. Screens offer what `openSteps` finds in it; the server lets `takeStep` judge by the
 * same table.
 *
 *     const orderSteps = {
 *       confirm: { from: ['Open'], by: ['tailor', 'admin'], to: 'Confirmed' },
 *       withdraw: { from: ['Open'], by: ['family'], to: 'Withdrawn' },
 *     } as const satisfies Steps<Order['status'], Role | 'family'>
 */
export type Steps<State extends string = string, Party extends string = string> = Readonly<
  Record<string, { from: readonly State[]; by: readonly Party[]; to: State }>
>

/**
 * `parties` is all that somebody is to this record: the person's roles, and words of the feature's own such as 'family'.
 * A super-administrator stands in for anybody.
 */
export const isParty = ({ by }: Steps[string], parties: readonly string[]) =>
  parties.some(party => party === 'super-admin' || by.includes(party))

/** The steps that somebody can take now, in the order of the table. */
export const openSteps = <S extends Steps>(steps: S, state: string, parties: readonly string[]) =>
  (Object.keys(steps) as (keyof S & string)[]).filter(
    name => steps[name]!.from.includes(state) && isParty(steps[name]!, parties),
  )
