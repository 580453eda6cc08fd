/*
 * Gathers the modules of this directory into one default list.
 */
import * as classes from './classes.ts'
import * as demography from './demography.ts'

export default [classes, demography]
