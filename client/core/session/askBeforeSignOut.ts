const unsent = new Set<() => boolean>();

/** Whether signing out would delete what somebody has written and not sent. */
export const wouldDeleteUnsent = (): boolean => [...unsent].some(isHolding => isHolding());

/** Lets the settings ask before a sign-out that deletes something. Gives its end. */
export function askBeforeSignOut(isHolding: () => boolean): () => void {
  unsent.add(isHolding);
  return () => unsent.delete(isHolding);
}
