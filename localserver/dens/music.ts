import type { DenHubMethods } from '#contract/places/dens.ts';
import { filled, number } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import { type Caller, type HubMethods, hubMethod } from '../hub/methods.ts';
import { checkListener, play, toSong } from '../voice/music.ts';
import { getDen } from './den.ts';

/** Returns the id of the den whose voice room the caller is in. */
function getCallersDen({ database, connection, user }: Caller): string {
  const { voiceChannelId } = connection;
  if (!voiceChannelId || !database.accounts.has(voiceChannelId))
    throw new Refusal(400, "Join your own room or a friend's room first.");
  checkListener(database, user, voiceChannelId);
  return voiceChannelId;
}

/** True for song names and YouTube links. The bot opens no other addresses. */
const isPlayable = (song: string) =>
  !/^\w+:\/\//.test(song) || /^https:\/\/((www|m|music)\.)?(youtube\.com|youtu\.be)\//i.test(song);

export const denMusicMethods = {
  DenMusicPlay: hubMethod([filled(300, 'Which song?')], (caller, song) => {
    const { database, user } = caller;
    const channelId = getCallersDen(caller);
    if (isPlayable(song)) {
      play(database, channelId, user, toSong(song));
      return;
    }
    // The real bot looks for a song after the method has returned, so its error arrives later.
    const message = "I can't play that link. Try the name of the song.";
    setTimeout(() => database.hub.sendToPeople([user.id], 'MusicError', { channelId, message }));
  }),

  DenMusicPlayTrack: hubMethod([number], (caller, position) => {
    const { database, user } = caller;
    const channelId = getCallersDen(caller);
    const track = getDen(database, channelId).tracks[position];
    if (!track) throw new Refusal(404, 'That track has been removed.');
    play(database, channelId, user, { title: track.title, webpageUrl: database.origin + track.url });
  }),
} satisfies Partial<HubMethods<DenHubMethods>>;
