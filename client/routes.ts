import type { Route } from './core/navigation/route.ts'

/** Every address of the application. */
export const routes = Object.values(
  import.meta.glob<Route[]>('./*/routes.ts', { eager: true, import: 'routes' }),
).flat()
