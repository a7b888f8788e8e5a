import { type RoomTvMessage, TV_CHANNEL, type TvCommand, type TvReport } from '#contract/roomTv.ts';
import { startTimeout } from '#core/async.ts';
import { createId } from '#core/records/createId.ts';
import type { RoomVideo } from '../../session/loungeSession.ts';

/** The web page that plays a video on the room's TV, in sync with everyone else. */
export type RoomTvSurface = {
  /** Sets the video, its position, and whether it is playing. The player page loads with the first video. */
  update(state: RoomVideo): void;
  /** `volume` is between 0 and 100. */
  audio(volume: number, muted: boolean): void;
  cc(enabled: boolean): void;
  /**
   * Tries to start the video again. Call this when the user presses something, because the browser may then allow playback.
   */
  retry(): void;
  dispose(): void;
};

type SurfaceOptions = {
  readonly playerUrl: string;
  /** Called with the element to show on the TV's screen, and with null when the player is removed. */
  onElement(element: HTMLElement | null): void;
  onError(text: string): void;
  /** Called if the browser blocked automatic playback. */
  onBlocked(): void;
  onEnded(): void;
};

const READY_TIMEOUT_MS = 20_000;

const NO_ANSWER =
  'The room TV player did not respond. Update/restart the server, check your connection and click Retry TV.';

/** Returns the current position in the video, in seconds. */
const getPosition = ({ position, playing, receivedAt }: RoomVideo): number =>
  playing ? position + Math.max(0, performance.now() - receivedAt) / 1000 : position;

export function createRoomTvSurface(options: SurfaceOptions): RoomTvSurface {
  const { onElement, onError, onBlocked, onEnded } = options;
  const token = createId();
  const address = new URL(options.playerUrl);
  // Use `self.origin`, which is "null" if the client was loaded from a file. `location.origin` would be different.
  address.hash = String(new URLSearchParams({ parent: self.origin, token }));
  const { element, frame } = createFrame();

  let isDisposed = false;
  let state: RoomVideo | undefined;
  let sound = { volume: 50, muted: true };
  let captions = false;
  let stopWaiting: () => void = () => undefined;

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
    post({ type: 'sync', videoId, position: getPosition(state), playing, revision });
  }

  function start(): void {
    if (frame.src) return;
    frame.src = address.href;
    onElement(element);
    stopWaiting = startTimeout(READY_TIMEOUT_MS, () => onError(NO_ANSWER));
  }

  function handleMessage(event: MessageEvent): void {
    if (event.origin !== address.origin || event.source !== frame.contentWindow) return;
    const report = readReport(event.data, token);
    switch (report?.type) {
      case 'ready':
        stopWaiting();
        postAudio();
        postCaptions();
        postSync();
        break;
      case 'error':
        stopWaiting();
        onError(report.message);
        break;
      case 'blocked':
        onBlocked();
        break;
      case 'ended':
        onEnded();
        break;
    }
  }
  window.addEventListener('message', handleMessage);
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
      window.removeEventListener('message', handleMessage);
      frame.onload = null;
      onElement(null);
      element.remove();
    },
  };
}

/** Creates the player's iframe with a fixed size. The scene scales it to the TV. */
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

/** Returns a message from the player. Undefined for all other messages that the window receives. */
function readReport(data: unknown, token: string): TvReport | undefined {
  if (typeof data !== 'object' || data === null) return undefined;
  const { channel, token: sentToken, type, message } = data as Partial<Record<string, unknown>>;
  if (channel !== TV_CHANNEL || sentToken !== token) return undefined;
  if (type === 'error') return typeof message === 'string' ? { type, message } : undefined;
  return type === 'ready' || type === 'blocked' || type === 'ended' ? { type } : undefined;
}
