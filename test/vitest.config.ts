import { defineConfig } from 'vitest/config'

/**
 * Browsers, servers and journeys all live west of Greenwich, where a calendar date that is taken for a moment shows as
 * the day before; and where midnight doesn't come while they run.
 */
const hour = new Date().toLocaleTimeString('en-GB', { timeZone: 'America/Los_Angeles', hour: 'numeric' })
process.env.TZ = hour === '23' ? 'Pacific/Honolulu' : 'America/Los_Angeles'

export default defineConfig({
  test: {
    root: 'test',
    include: ['**/*.journey.ts'],
    // For a busy machine. What never comes fails sooner, by the time that each step has.
    testTimeout: 240_000,
    hookTimeout: 120_000,
    // Each file has a browser and a server of its own.
    maxWorkers: 3,
    expect: { poll: { timeout: 30_000 } },
  },
})
