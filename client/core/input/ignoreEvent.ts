/**
 * Cancels a mouse or keyboard event, so that nothing else on the page handles it. Logs the reason for everyone who wonders
 * why a button did nothing: choose "Verbose" in the browser's console to see it.
 */
export function ignoreEvent(event: Event, reason: string): void {
  event.preventDefault();
  event.stopImmediatePropagation();
  logIgnored(event.type, reason);
}

/** Only logs the reason, for code that ignores the input in its own way. */
export const logIgnored = (what: string, reason: string): void =>
  console.debug(`Ignored ${what}: ${reason}.`);
