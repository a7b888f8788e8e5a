import { del, get, post, put } from '../endpoint.ts';
import { userPath } from '../pathArgs.ts';

/** The kind of activity that people can show on their profile. */
export type NowType = 'reading' | 'playing' | 'watching' | 'listening';

export type NoteColor = 'yellow' | 'pink' | 'mint' | 'sky' | 'peach';

export type StickyNote = {
  readonly id: string;
  readonly text: string;
  readonly color: NoteColor;
  readonly authorId: string;
  readonly authorName: string;
};

export type OwnProfileExtras = {
  readonly bannerPreset: string | null;
  readonly themeSongUrl: string | null;
  readonly themeSongTitle: string | null;
  readonly nowType: NowType | null;
  readonly nowText: string | null;
  /** The name of a mood, or any single emoji. */
  readonly mood: string | null;
};

export type ProfileExtras = OwnProfileExtras & {
  readonly notes: readonly StickyNote[];
  /** True if the viewer can leave a note. */
  readonly canNote: boolean;
  /** True if the viewer can remove any note. */
  readonly canModerate: boolean;
};

export type FriendNow = Pick<OwnProfileExtras, 'mood' | 'nowType' | 'nowText'> & { readonly userId: string };

export const profileEndpoints = {
  friendsNow: get('/api/profiles/friends-now').answers<readonly FriendNow[]>([{ userId: 'text' }]),
  profileExtras: get('/api/profiles/{userId}', userPath).answers<ProfileExtras>({
    notes: [{ id: 'id', text: 'text', authorId: 'text', authorName: 'name' }],
  }),
  saveProfileExtras: put('/api/profiles/me', (extras: OwnProfileExtras) => ({ body: extras })),
  addProfileNote: post(
    '/api/profiles/{userId}/notes',
    (userId: string, note: Pick<StickyNote, 'text' | 'color'>) => ({ path: { userId }, body: note }),
  ),
  deleteProfileNote: del('/api/profiles/{userId}/notes/{noteId}', (userId: string, noteId: string) => ({
    path: { userId, noteId },
  })),
};
