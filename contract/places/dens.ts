import type { UploadResult } from '../chat/media.ts';
import { del, get, post, put, upload } from '../endpoint.ts';
import { optional } from '../model.ts';
import type { Opaque } from '../opaque.ts';
import { ownerPath } from '../pathArgs.ts';
import type { DenLayout } from './denLayout.ts';
import { denStatsEndpoints } from './denStats.ts';
import { PHOTO, type RoomPhoto } from './rooms.ts';

/** An uploaded track for a den's record player. It is identified by its position in the list. */
export type DenTrack = { readonly title: string };

type DenPhotos = { readonly photos: readonly RoomPhoto[]; readonly canModerate: boolean };

export type GuestbookNote = {
  readonly id: Opaque;
  readonly authorName: string;
  /** Empty if the visitor only left a gift. */
  readonly text: string;
  /** One emoji. */
  readonly gift: string | null;
  /** True if the signed-in user wrote the note. */
  readonly mine: boolean;
};

export type Guestbook = { readonly notes: readonly GuestbookNote[]; readonly canModerate: boolean };

type RoomInviteLink = { readonly token: string };
type DenOwner = { readonly ownerId: string; readonly ownerName: string };

/** If the furniture is missing, the den isn't shown: decorating it would save it without the furniture. */
const LAYOUT = { items: [{}] } as const;

export const denEndpoints = {
  den: get('/api/dens/{ownerId}', ownerPath).answers<DenLayout>(LAYOUT),
  saveDen: put('/api/dens/me', (layout: DenLayout) => ({ body: layout })).answers<DenLayout>(LAYOUT),
  /** A picture for a frame, a poster, a card or a photo board. */
  uploadDenPicture: upload('/api/dens/me/wall-art').answers<UploadResult>(),
  uploadDenTrack: upload('/api/dens/me/tracks'),
  denTracks: get('/api/dens/{ownerId}/tracks', ownerPath).answers<readonly DenTrack[]>([
    { title: 'text or empty' },
  ]),
  deleteDenTrack: del('/api/dens/me/tracks/{position}', (position: number) => ({ path: { position } })),
  denPhotos: get('/api/dens/{ownerId}/photos', ownerPath).answers<DenPhotos>({ photos: optional([PHOTO]) }),
  /** The server pins the photo to the first photo board with space. */
  addDenPhoto: post(
    '/api/dens/{ownerId}/photos',
    (ownerId: string, photo: { readonly imageUrl: string; readonly caption: string }) => ({
      path: { ownerId },
      body: photo,
    }),
  ),
  updateDenPhoto: put(
    '/api/dens/{ownerId}/photos/{photoId}',
    (ownerId: string, photoId: Opaque, caption: string) => ({
      path: { ownerId, photoId },
      body: { caption },
    }),
  ),
  deleteDenPhoto: del('/api/dens/{ownerId}/photos/{photoId}', (ownerId: string, photoId: Opaque) => ({
    path: { ownerId, photoId },
  })),
  denNotes: get('/api/dens/{ownerId}/notes', ownerPath).answers<Guestbook>({
    notes: optional([{ authorName: 'name', text: 'text or empty', gift: 'text or null' }]),
  }),
  addDenNote: post('/api/dens/{ownerId}/notes', (ownerId: string, text: string, gift: string | null) => ({
    path: { ownerId },
    body: { text, gift },
  })),
  deleteDenNote: del('/api/dens/{ownerId}/notes/{noteId}', (ownerId: string, noteId: Opaque) => ({
    path: { ownerId, noteId },
  })),
  /** The link works for 7 days. */
  denInviteLink: post('/api/dens/me/invite-link').answers<RoomInviteLink>({ token: 'text' }),
  joinRoomLink: post('/api/dens/join-link', (token: string) => ({ body: { token } })).answers<DenOwner>({
    ownerId: 'text',
    ownerName: 'name',
  }),
  ...denStatsEndpoints,
};

/** A visitor's request to enter a den. Every visit needs its own approval. */
export type DenEntryRequest = {
  readonly id: Opaque;
  readonly ownerId: string;
  readonly visitorName: string;
  readonly status: 'pending' | 'approved' | 'denied' | 'cancelled';
  readonly expiresAt: string;
};

export type DenHubMethods = {
  RequestDenEntry(ownerId: string): DenEntryRequest;
  /** Returns the status of a request after a reconnect, or null if it no longer exists. */
  ResumeDenEntry(requestId: Opaque): DenEntryRequest | null;
  CancelDenEntry(requestId: Opaque): void;
  GetDenEntryRequests(): readonly DenEntryRequest[];
  RespondDenEntry(requestId: Opaque, allow: boolean): void;
  /** Asks the music bot to play a song, by name or link, in the den that the caller is in. */
  DenMusicPlay(request: string): void;
  DenMusicPlayTrack(position: number): void;
};

export type DenHubEvents = {
  /** Sent to the visitor and to the owner. */
  DenEntryChanged: [request: DenEntryRequest];
};
