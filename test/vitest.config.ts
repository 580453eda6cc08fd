import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: { root: 'test', include: ['**/*.journey.ts'], testTimeout: 30_000, hookTimeout: 30_000 },
})
