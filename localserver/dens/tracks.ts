/*
 * Manages the tracks of a den's record player. Visitors get the titles, while uploading and
 * deleting work on the user's own den. A track has no id and is addressed by its position in the
 * list, so a deletion moves the later ones up by one.
 */
import type { denEndpoints } from '#contract/places/dens.ts';
import { getEntry } from '#rules/keys.ts';
import { Refusal } from '../checks.ts';
import { recordUpload } from '../installation/record/uploads.ts';
import { readUploadedFile } from '../messages/media.ts';
import type { Handlers } from '../web/handlers.ts';
import { storeFile } from '../web/uploads.ts';
import { getDen, getDenFor } from './den.ts';

const MAX_TRACK_BYTES = 40 * 1024 * 1024;
const MAX_TRACKS = 30;

/** File extension → media type and magic bytes. MP3 files start with a tag or with the first audio frame. */
const AUDIO: Readonly<Record<string, readonly [type: string, beginning: RegExp]>> = {
  mp3: ['audio/mpeg', /^(ID3|\xff[\xe0-\xff])/],
  wav: ['audio/wav', /^RIFF.{4}WAVE/s],
  ogg: ['audio/ogg', /^OggS/],
  m4a: ['audio/mp4', /^.{4}ftyp/s],
  flac: ['audio/flac', /^(fLaC|ID3)/],
};

export const trackHandlers = {
  // Leaves out the addresses of the files; a track is chosen by its position in this list.
  denTracks: ({ database, user, path }) =>
    getDenFor(database, user, path.ownerId).tracks.map(({ title }) => ({ title })),

  async uploadDenTrack({ database, user, client, body }) {
    const { name, size, bytes } = await readUploadedFile(body);
    // 'live.set.mp3' gives the title 'live.set' and the extension 'mp3'. A name without a dot
    // gives two empty strings and is refused below.
    const [, title = '', extension = ''] = /^(.*)\.(\w+)$/s.exec(name) ?? [];
    const [type, beginning] = getEntry(AUDIO, extension.toLowerCase()) ?? [];
    // Latin-1 turns each byte into one character, so the patterns can test raw bytes such as \xff.
    // Sixteen are enough: the furthest mark, WAVE, ends at the twelfth.
    const head = Buffer.from(bytes.subarray(0, 16)).toString('latin1');
    if (size > MAX_TRACK_BYTES || !type || !beginning?.test(head))
      throw new Refusal(400, 'Choose an MP3, WAV, OGG, M4A or FLAC file up to 40 MB.');
    const den = getDen(database, user.id);
    // Checked before storeFile, so a refused upload leaves no file behind.
    if (den.tracks.length >= MAX_TRACKS)
      throw new Refusal(409, `The record player can hold up to ${MAX_TRACKS} tracks.`);
    const url = storeFile(database, name, { bytes, type });
    recordUpload(database, user, client, { path: url, name, type, bytes });
    // A file called '.mp3' has an empty title and becomes 'Untitled'.
    den.tracks = [...den.tracks, { title: title.trim().slice(0, 200) || 'Untitled', url }];
    database.lounge.sendToRoom(user.id, 'DenTracksChanged');
  },

  deleteDenTrack({ database, user, path }) {
    const den = getDen(database, user.id);
    // A position that isn't a number becomes NaN, finds no track and gets the 404 as well.
    const track = den.tracks[Number(path.position)];
    if (!track) throw new Refusal(404, 'That track has been removed.');
    den.tracks = den.tracks.filter(one => one !== track);
    database.lounge.sendToRoom(user.id, 'DenTracksChanged');
  },
} satisfies Partial<Handlers<typeof denEndpoints>>;
