/** All that was ever released. Empty when it cannot be read. */
export async function releaseHistory(downloadOrigin: string): Promise<readonly unknown[]> {
  try {
    const answer = await fetch(`${downloadOrigin}/releases.json`, { signal: AbortSignal.timeout(5_000) });
    const releases: unknown = answer.ok ? await answer.json() : [];
    return Array.isArray(releases) ? releases : [];
  } catch {
    return [];
  }
}
