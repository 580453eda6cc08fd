/**
 * Every screen by its name. Each feature lists its own in its `screens.ts`: `stdFee: typeof import('./stdFee.tsx')`. These
 * are types alone, so no list is ever downloaded.
 */
// biome-ignore lint/suspicious/noEmptyInterface: screenNames.ts fills it
export interface Screens {}

export type ScreenName = keyof Screens

/** What a screen is given when it opens, as the rest of an argument list: nothing, or the props of its function. */
export type DataFor<Name extends ScreenName> = Screens[Name] extends { default: (props: infer Props) => any }
  ? unknown extends Props
    ? []
    : Partial<Props> extends Props
      ? [data?: Props | null]
      : [data: Props]
  : [data?: object]

/** The screens that can show without being given anything, as those of an address must. */
export type PageName = { [Name in ScreenName]: [] extends DataFor<Name> ? Name : never }[ScreenName]
