/*
 * Gathers the three homework modules into one exported list.
 */
import * as classwork from './classwork.ts'
import * as copies from './copies.ts'
import * as homework from './homework.ts'

export default [classwork, copies, homework]
