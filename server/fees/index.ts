import * as fees from './fees.ts'

export default [fees]
