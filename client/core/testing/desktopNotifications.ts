/**
 * Puts the desktop application around the page, with its window in the background. Gives the list of what it shows
 * from now on, as "title: body".
 */
export function desktopNotifications(): readonly string[] {
  const shown: string[] = [];
  globalThis.quorvel = { notifications: { show: ({ title, body }) => shown.push(`${title}: ${body}`) } };
  window.dispatchEvent(new Event('blur'));
  return shown;
}
