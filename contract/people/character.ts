/** The look of a person's 3D character. */
export type CharacterAppearance = Readonly<Record<string, string | number | boolean | null>>;
