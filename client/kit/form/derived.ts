import { computed } from '@preact/signals'
import { useMemo } from 'preact/hooks'

/** Computed anew when what it reads changes, and drawn only when the result does. `on` is all else that it uses. */
export const useDerived = <T>(derive: () => T, on: unknown[]): T => useMemo(() => computed(derive), on).value
