/*
 * Runs the benchmark, which learns from the environment which Chromium to use.
 */
import { chromium, install, node } from './prepare.js'

install()
process.env.ORBILANE_CHROMIUM = chromium()
node('--import', 'tsx', 'test/bench.ts')
