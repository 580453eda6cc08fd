/** What charts show comes in either of two forms. The one component that draws them tells them apart. */
export type ChartConfig = ColumnChart | DatasetChart

/** A series is a column: its name, then its values. */
export interface ColumnChart {
  data: {
    columns: readonly (readonly (string | number | Date | null)[])[]
    /** The column that names the categories. */
    x?: string
    /**
     * The kind of all series; lines when missing. One of line, spline, step, area, area-spline, area-step, bar, scatter,
     * pie, donut, gauge and radar.
     */
    type?: string
    /** The kinds of single series. */
    types?: Record<string, string>
    names?: Record<string, string>
    colors?: Record<string, string>
    /** Series that stand on each other. */
    groups?: readonly (readonly string[])[]
    /** Writes every value beside its mark. */
    labels?: boolean
    [setting: string]: unknown
  }
  axis?: {
    /** Categories down the side. */
    rotated?: boolean
    /** Of type category, timeseries or indexed. */
    x?: AxisSettings & { type?: string; categories?: readonly string[] }
    y?: AxisSettings & { min?: number; max?: number }
    [setting: string]: unknown
  }
  title?: { text?: string }
  legend?: { show?: boolean }
  gauge?: { min?: number; max?: number }
  [setting: string]: unknown
}

interface AxisSettings {
  label?: string | { text?: string }
  [setting: string]: unknown
}

/** A kind, the labels of the categories, and a set of values for each series. */
export interface DatasetChart {
  /** One of bar, horizontalBar, line, pie, doughnut, radar and scatter. */
  type: string
  data: {
    labels?: readonly unknown[]
    datasets: readonly {
      label?: string
      data: readonly unknown[]
      backgroundColor?: string | (string | undefined)[]
      borderColor?: string | (string | undefined)[]
      [setting: string]: unknown
    }[]
  }
  options?: {
    scales?: Record<
      string,
      { type?: string; time?: { displayFormats?: Record<string, string> }; [setting: string]: unknown }
    >
    [setting: string]: unknown
  }
}
