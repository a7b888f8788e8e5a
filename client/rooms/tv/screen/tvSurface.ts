import { type RoomTvMessage, TV_CHANNEL, type TvCommand, type TvReport } from '#contract/roomTv.ts';
import { whenOverdue } from '#core/async.ts';
import { newId } from '#core/records/newId.ts';
import { extrapolatedPosition } from '#core/roomTv.ts';
import type { RoomVideo } from '../../session/loungeSession.ts';

/** The page that plays one video on the room's television, in step with everybody else's. */
export type RoomTvSurface = {
  /** What the television plays. The page begins to load with the first video. */
  update(state: RoomVideo): void;
  /** `volume` from 0 to 100. */
  audio(volume: number, muted: boolean): void;
  cc(enabled: boolean): void;
  /** Call it while the user presses something: their browser may then let it play. */
  retry(): void;
  dispose(): void;
};

type SurfaceOptions = {
  readonly playerUrl: string;
  /** Gets what belongs over the television's screen, and null when that goes. */
  onElement(element: HTMLElement | null): void;
  /** The text is for the user. */
  onError(text: string): void;
  /** It plays after all: what it said of an error is no longer true. */
  onRecovery(text: string): void;
  /** The browser did not let it play by itself. */
  onBlocked(): void;
  onEnded(): void;
};

const READY_WITHIN_MS = 20_000;

const NO_ANSWER =
  'The room TV player did not respond. Update/restart the server, check your connection and click Retry TV.';

export function createRoomTvSurface(options: SurfaceOptions): RoomTvSurface {
  const { onElement, onBlocked, onEnded } = options;
  const token = newId();
  const address = new URL(options.playerUrl);
  // "null" when the client was loaded from a file, where `location.origin` says something else.
  address.hash = String(new URLSearchParams({ parent: self.origin, token }));
  const { element, frame } = createFrame();

  let isDisposed = false;
  let state: RoomVideo | undefined;
  let sound = { volume: 50, muted: true };
  let captions = false;
  /** What was last said of it, until it is ready. */
  let error: string | null = null;
  let stopWaiting: () => void = () => undefined;

  function fail(text: string): void {
    stopWaiting();
    error = text;
    options.onError(text);
  }

  function post(command: TvCommand): void {
    if (isDisposed) return;
    const message: RoomTvMessage<TvCommand> = { channel: TV_CHANNEL, token, ...command };
    frame.contentWindow?.postMessage(message, address.origin);
  }
  const postAudio = () => post({ type: 'audio', ...sound });
  const postCaptions = () => post({ type: 'cc', enabled: captions });
  function postSync(): void {
    if (!state?.videoId) return;
    const { videoId, playing, revision } = state;
    post({ type: 'sync', videoId, position: extrapolatedPosition(state), playing, revision });
  }

  function start(): void {
    if (frame.src) return;
    frame.src = address.href;
    onElement(element);
    stopWaiting = whenOverdue(READY_WITHIN_MS, () => fail(NO_ANSWER));
  }

  function hear(event: MessageEvent): void {
    if (event.origin !== address.origin || event.source !== frame.contentWindow) return;
    const report = readReport(event.data, token);
    switch (report?.type) {
      case 'ready':
        stopWaiting();
        if (error !== null) options.onRecovery(error);
        error = null;
        postAudio();
        postCaptions();
        postSync();
        break;
      case 'error':
        fail(report.message);
        break;
      case 'blocked':
        onBlocked();
        break;
      case 'ended':
        onEnded();
        break;
    }
  }
  window.addEventListener('message', hear);
  frame.onload = () => {
    postAudio();
    postSync();
  };

  return {
    update(next) {
      state = next;
      if (next.videoId) start();
      postSync();
    },
    audio(volume, muted) {
      sound = { volume, muted };
      postAudio();
    },
    cc(enabled) {
      captions = enabled;
      postCaptions();
    },
    retry() {
      postSync();
      post({ type: 'retry' });
    },
    dispose() {
      isDisposed = true;
      stopWaiting();
      window.removeEventListener('message', hear);
      frame.onload = null;
      onElement(null);
      element.remove();
    },
  };
}

/** Made for the scene, which scales it to the television. */
function createFrame() {
  const element = document.createElement('div');
  element.className = 'lounge-youtube-surface';
  const frame = document.createElement('iframe');
  frame.title = 'Shared room YouTube video';
  frame.width = '960';
  frame.height = '540';
  frame.allow = 'autoplay; encrypted-media; picture-in-picture';
  frame.referrerPolicy = 'strict-origin-when-cross-origin';
  frame.tabIndex = -1;
  frame.style.cssText = 'display: block; border: 0';
  element.append(frame);
  return { element, frame };
}

/** What the player says; undefined for all else that a window may be sent. */
function readReport(data: unknown, token: string): TvReport | undefined {
  if (typeof data !== 'object' || data === null) return undefined;
  const { channel, token: sentToken, type, message } = data as Partial<Record<string, unknown>>;
  if (channel !== TV_CHANNEL || sentToken !== token) return undefined;
  if (type === 'error') return typeof message === 'string' ? { type, message } : undefined;
  return type === 'ready' || type === 'blocked' || type === 'ended' ? { type } : undefined;
}
