/** Loads the list of all releases. Returns an empty list if it can't be read. */
export async function releaseHistory(downloadOrigin: string): Promise<readonly unknown[]> {
  try {
    const answer = await fetch(`${downloadOrigin}/releases.json`, { signal: AbortSignal.timeout(5_000) });
    const releases: unknown = answer.ok ? await answer.json() : [];
    return Array.isArray(releases) ? releases : [];
  } catch {
    return [];
  }
}
