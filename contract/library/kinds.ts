export { Books, Lendings } from './books.ts'
export { GateEntries } from './gate.ts'
