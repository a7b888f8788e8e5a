/**
 * Keeps the fields of `edit` that differ from `record` by `!==`, so a newly built array counts as
 * changed.
 */
export const getChangedFields = <Fields extends object>(
  edit: Partial<Fields>,
  record: Partial<Fields>,
): Partial<Fields> =>
  Object.fromEntries(
    Object.entries(edit).filter(([field, value]) => value !== record[field as keyof Fields]),
  ) as Partial<Fields>;
