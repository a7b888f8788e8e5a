/**
 * For what takes something away: it is done once that is gone, though its answer got lost. `list` loads all that are left,
 * wherever the user has gone meanwhile.
 */
export async function ensureRemoved(
  id: string,
  taking: Promise<unknown>,
  list: () => Promise<readonly { readonly id: string }[]>,
): Promise<void> {
  await taking.catch(async failure => {
    const left = await list().catch(() => null);
    if (!left || left.some(item => item.id === id)) throw failure;
  });
}
