/** A nickname stands in for the name. */
export const displayNameOf = (name: string, nickname: string | null | undefined) => nickname?.trim() || name;
