/** How well somebody knows English, on the common European scale. */
export type CEFRLevel = (typeof cefrLevels)[number]
export const cefrLevels = ['A1', 'A2', 'B1', 'B2', 'C1', 'C2'] as const
