/**
 * For what takes something away: it is done once that is gone, though its answer got lost. `taking` ends after the list has
 * been loaded again.
 */
export async function takeAway(taking: Promise<unknown>, isListed: () => boolean): Promise<void> {
  await taking.catch(failure => {
    if (isListed()) throw failure;
  });
}
