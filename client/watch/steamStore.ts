/** Opens the store's page of a game in a window of its own. */
export function openSteamStore(appId: number | string): void {
  window.open(`https://store.steampowered.com/app/${encodeURIComponent(appId)}`, '_blank', 'noopener');
}
