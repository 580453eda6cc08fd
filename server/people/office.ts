/** What holds alike for the records of students and of employees. */

export const topFive = <T extends { points?: number }>(people: T[]) =>
  people
    .filter((each): each is T & { points: number } => (each.points ?? 0) > 0)
    .sort((a, b) => b.points - a.points)
    .slice(0, 5)
