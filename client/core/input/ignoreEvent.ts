/**
 * Stops a press or key for the whole page, so that nothing else handles it. Logs the reason for everyone who wonders why a
 * button did nothing: choose "Verbose" in the browser's console to see it.
 */
export function ignoreEvent(event: Event, reason: string): void {
  event.preventDefault();
  event.stopImmediatePropagation();
  logIgnored(event.type, reason);
}

/** For presses and keys that are ignored in another way. */
export const logIgnored = (what: string, reason: string): void =>
  console.debug(`Ignored ${what}: ${reason}.`);
