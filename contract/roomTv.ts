/**
 * The TV of a 3D room plays in a page of the server, `/lounge/player`, which the client embeds. The client and this page
 * communicate by window messages. `parent` and `token` are in the page's address, after the `#`.
 */

export const TV_CHANNEL = 'quorvel-tv';

/** Sent from the client to the player. */
export type TvCommand =
  /** `volume` from 0 to 100. */
  | { readonly type: 'audio'; readonly volume: number; readonly muted: boolean }
  /** `position` is in seconds, at the moment of sending. */
  | {
      readonly type: 'sync';
      readonly videoId: string;
      readonly position: number;
      readonly playing: boolean;
      readonly revision: number;
    }
  | { readonly type: 'cc'; readonly enabled: boolean }
  /** The user has just clicked or pressed a key, so the browser may now let the video start. */
  | { readonly type: 'retry' };

/** Sent from the player to the client. */
export type TvReport =
  /** The player is ready for commands. Send all of them now. */
  | { readonly type: 'ready' }
  /** `message` is shown to the user. */
  | { readonly type: 'error'; readonly message: string }
  /** The browser blocked autoplay. */
  | { readonly type: 'blocked' }
  | { readonly type: 'ended' };

/** A message in either direction. The token identifies the player. */
export type RoomTvMessage<Content = TvCommand | TvReport> = Content & {
  readonly channel: typeof TV_CHANNEL;
  readonly token: string;
};
