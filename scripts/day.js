/**
 * The day on which the unit tests run: what is green once is green whenever somebody runs them. Their processes load this
 * before anything else, and take it for the machine's day. It is ten in the morning, for no midnight to come meanwhile.
 */
const MachineDate = Date
const ahead = new Date(`${process.env.ORBILANE_DAY || '2026-10-14'}T10:00`) - Date.now()
if (Number.isNaN(ahead)) throw new Error('ORBILANE_DAY has to be a day like 2028-02-29.')

globalThis.Date = class TestDate extends MachineDate {
  static now = () => MachineDate.now() + ahead
  /** The machine makes some itself, such as those of files. */
  static [Symbol.hasInstance] = made => made instanceof MachineDate

  constructor(...given) {
    super(...(given.length ? given : [TestDate.now()]))
  }
}
