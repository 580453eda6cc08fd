import type { Module } from './screens.ts'

/** The code of every screen but the sign-in, which comes with the first script. */
export const files = import.meta.glob<Module>([
  './*/**/[a-z]*.tsx',
  '!./{core,kit}/**',
  '!./accounts/signIn/inlogin.tsx',
  '!./**/*.test.tsx',
])
