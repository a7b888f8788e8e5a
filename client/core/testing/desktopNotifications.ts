/**
 * Simulates the desktop app with its window in the background. Returns the list of notifications that it shows from
 * now on, as "title: body".
 */
export function desktopNotifications(): readonly string[] {
  const shown: string[] = [];
  globalThis.quorvel = { notifications: { show: ({ title, body }) => shown.push(`${title}: ${body}`) } };
  window.dispatchEvent(new Event('blur'));
  return shown;
}
