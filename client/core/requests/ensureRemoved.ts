/**
 * Use this for deletions. A deletion counts as done if the item no longer exists, even if the response was lost. `list`
 * must load all remaining items, even if the user has opened something else in the meantime.
 */
export async function ensureRemoved(
  id: string,
  deletion: Promise<unknown>,
  list: () => Promise<readonly { readonly id: string }[]>,
): Promise<void> {
  await deletion.catch(async failure => {
    const left = await list().catch(() => null);
    if (!left || left.some(item => item.id === id)) throw failure;
  });
}
