/** What of an edit the record does not have. */
export const changedFields = <Fields extends object>(
  edit: Partial<Fields>,
  record: Fields,
): Partial<Fields> =>
  Object.fromEntries(
    Object.entries(edit).filter(([field, value]) => value !== record[field as keyof Fields]),
  ) as Partial<Fields>;

export const differs = <Fields extends object>(edit: Partial<Fields>, record: Fields): boolean =>
  Object.keys(changedFields(edit, record)).length > 0;
