/** Who keeps the accounts and runs their reports. */
export const feeOffice = ['admin', 'finance'] as const

/** Who keeps the uniforms, their orders and the measurements. */
export const tailors = ['admin', 'tailor'] as const

/** Who keeps the store. */
export const keepers = ['admin', 'inventory'] as const
