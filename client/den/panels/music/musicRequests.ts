/*
 * Binds the hub commands for playing music, one for a requested song and one for an uploaded
 * track.
 */
import { command } from '#core/hub/commands.ts';

export const playSong = command('DenMusicPlay');
export const playTrack = command('DenMusicPlayTrack');
