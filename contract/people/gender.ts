export type Gender = 'female' | 'male' | 'other'

const byInitial: Record<string, Gender> = { F: 'female', M: 'male' }

/** As figures count somebody; nothing where the record doesn't say. Loaded sheets say "F" as often as "Female". */
export const genderOf = ({ gender }: { gender?: string }): Gender | undefined =>
  gender ? (byInitial[gender.charAt(0).toUpperCase()] ?? 'other') : undefined
