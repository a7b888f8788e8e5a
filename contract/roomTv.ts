/**
 * The television of a 3D room plays in a page of the server's, `/lounge/player`, which the client embeds. The two talk
 * by window messages. `parent` and `token` stand in the page's address, behind the `#`.
 */

export const TV_CHANNEL = 'quorvel-tv';

/** What the client tells the player. */
export type TvCommand =
  /** `volume` from 0 to 100. */
  | { readonly type: 'audio'; readonly volume: number; readonly muted: boolean }
  /** `position` in seconds, true at the moment of sending. */
  | {
      readonly type: 'sync';
      readonly videoId: string;
      readonly position: number;
      readonly playing: boolean;
      readonly revision: number;
    }
  | { readonly type: 'cc'; readonly enabled: boolean }
  /** The user has just pressed something: try again to play. */
  | { readonly type: 'retry' };

/** What the player tells the client. */
export type TvReport =
  /** It takes commands: send all of them now. */
  | { readonly type: 'ready' }
  /** `message` is for the user. */
  | { readonly type: 'error'; readonly message: string }
  /** The browser did not let it play by itself. */
  | { readonly type: 'blocked' }
  | { readonly type: 'ended' };

/** Either, as it is sent. The token tells one player from another. */
export type RoomTvMessage<Content = TvCommand | TvReport> = Content & {
  readonly channel: typeof TV_CHANNEL;
  readonly token: string;
};
