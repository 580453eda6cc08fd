import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    root: 'test',
    include: ['**/*.journey.ts'],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    // Each file has a browser and a server of its own.
    maxWorkers: 3,
    expect: { poll: { timeout: 15_000 } },
  },
})
