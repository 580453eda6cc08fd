/** Rows that somebody typed or pasted into a sheet, as the service takes them and the device keeps them. */
export interface LoadBatch {
  type: 'inputdata'
  /** School code. */
  schl: string
  /** What the rows are, such as "2" for classes or "Medical". */
  dtype: string
  /** Every row of the sheet, one value for each of its columns. */
  data: readonly (readonly (string | number)[])[]
}
