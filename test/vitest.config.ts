import { defineConfig } from 'vitest/config'
import { chromium } from '../scripts/prepare.js'

process.env.ORBILANE_CHROMIUM = chromium()

/**
 * Browsers, servers and journeys all live west of Greenwich, where a calendar date that is taken for a moment shows as
 * the day before; and where people are awake: there the day has its check-in, and no midnight comes while they run.
 */
const isAwake = (timeZone: string) => {
  const hour = Number(new Date().toLocaleTimeString('en-GB', { timeZone, hour: 'numeric' }))
  return hour >= 7 && hour < 22
}
process.env.TZ = ['America/Los_Angeles', 'Pacific/Honolulu', 'Atlantic/Cape_Verde'].find(isAwake)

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
