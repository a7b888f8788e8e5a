import { DOWNLOAD_ORIGIN } from '#core/platform/origins.ts';

type AndroidUpdate = { readonly version: string; readonly url: string };

/** Compares dotted numbers part by part. A missing or invalid part counts as 0. */
function isNewerVersion(version: string, than: string): boolean {
  const parts = (text: string) => text.split('.').map(part => Number.parseInt(part, 10) || 0);
  const [own, other] = [parts(version), parts(than)];
  const places = Array.from({ length: Math.max(own.length, other.length) }, (_, place) => place);
  const first = places.find(place => (own[place] ?? 0) !== (other[place] ?? 0));
  return first !== undefined && (own[first] ?? 0) > (other[first] ?? 0);
}

/** Returns the update in the feed if it is newer than the installed app and has a valid address. */
export function findOfferedUpdate(feed: unknown, installed: string): AndroidUpdate | null {
  const { versionName: version, url } = Object(feed);
  if (typeof version !== 'string' || typeof url !== 'string' || !/^https?:\/\//i.test(url)) return null;
  return isNewerVersion(version, installed) ? { version, url } : null;
}

/** Returns the newer version of the Android app, or null if there is none or the check fails. */
export async function checkAndroidUpdate(): Promise<AndroidUpdate | null> {
  try {
    const { App } = await import('../nativePlugins.ts');
    const [{ version }, answer] = await Promise.all([
      App.getInfo(),
      fetch(`${DOWNLOAD_ORIGIN}/android/latest.json?t=${Date.now()}`, { cache: 'no-store' }),
    ]);
    return answer.ok ? findOfferedUpdate(await answer.json(), version) : null;
  } catch {
    return null;
  }
}
