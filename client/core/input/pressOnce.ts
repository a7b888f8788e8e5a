const running = new Set<string>();

/**
 * For changes that a second press would undo, such as a vote, or repeat, such as queuing a video. Ignores further presses until
 * the server has answered the first. `what` identifies the change and its target.
 */
export async function pressOnce(what: string, change: () => Promise<unknown>): Promise<void> {
  if (running.has(what)) return;
  running.add(what);
  try {
    await change();
  } finally {
    running.delete(what);
  }
}
