import { useCallback, useEffect, useRef, useState } from 'react';
import type { ProfileExtras } from '#contract/people/profiles.ts';
import { latestOnly } from '../async.ts';
import { errorText } from '../errorText.ts';
import { hearHub } from '../hub/hearHub.ts';
import { api } from '../requests/api.ts';
import { profileExtrasCache } from './profileExtras.ts';

/** Somebody's extras: those known at once, then fresh ones, and again whenever somebody has edited their profile. */
export function useProfileExtras(userId: string) {
  const [loaded, setLoaded] = useState<{ readonly userId: string; readonly extras: ProfileExtras }>();
  const [error, setError] = useState<string | null>(null);
  const [begin] = useState(latestOnly);
  const newest = useRef<Promise<ProfileExtras | null>>(null);

  /** Gives the fresh record, or null when it failed. */
  const reload = useCallback((): Promise<ProfileExtras | null> => {
    const isLatest = begin();
    const load = async () => {
      try {
        const extras = await api.profileExtras(userId);
        // Whoever was overtaken waits for the newer answer.
        if (!isLatest()) return newest.current;
        profileExtrasCache.set(userId, extras);
        setLoaded({ userId, extras });
        setError(null);
        return extras;
      } catch (failure) {
        if (!isLatest()) return newest.current;
        setError(errorText(failure, 'Could not load profile customization.'));
        return null;
      }
    };
    newest.current = load();
    return newest.current;
  }, [userId, begin]);

  useEffect(() => {
    void reload();
    // Only friends may leave notes.
    const stop = hearHub({ DirectoryChanged: () => void reload(), FriendsChanged: () => void reload() });
    return () => {
      stop();
      begin();
      newest.current = null;
    };
  }, [reload, begin]);

  const extras = loaded?.userId === userId ? loaded.extras : (profileExtrasCache.get(userId) ?? null);
  return { extras, reload, error };
}
