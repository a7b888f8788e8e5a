// Runs in the page that plays videos on the TV of a 3D room. `contract/roomTv.ts` describes the messages.

const CHANNEL = 'quorvel-tv';
const YOUTUBE = 'https://www.youtube.com';
const PRIVATE_YOUTUBE = 'https://www.youtube-nocookie.com';

/** How far the video can drift from the room's position before it seeks. */
const DRIFT_SECONDS = 1.5;
const YOUTUBE_WITHIN_MS = 15_000;

const asked = new URLSearchParams(location.hash.slice(1));
const parentOrigin = asked.get('parent') ?? '';
const token = asked.get('token') ?? '';

/** Clients that were loaded from a file have the origin "null", which can't be used as a target. */
const report = (type, more) =>
  parent.postMessage(
    { channel: CHANNEL, token, type, ...more },
    parentOrigin === 'null' ? '*' : parentOrigin,
  );

/**
 * The room shows errors below the video, but doesn't always have space for them. This page also shows
 * them on top of the video.
 */
const problem = document.createElement('p');
function fail(message) {
  problem.textContent = message;
  document.body.append(problem);
  report('error', { message });
}

/** The last requested state. `receivedAt` shows how old its position is. */
let state = null;
let sound = { volume: 50, muted: true };
let captions = false;
/** Applies a command of the given type to the open video. Null until the first `sync`. */
let player = null;

const positionNow = () =>
  state.position + (state.playing ? (performance.now() - state.receivedAt) / 1000 : 0);

/** Videos for trying out the TV without YouTube: a picture with a running clock. */
const TEST_VIDEOS = {
  qLr0Porch42: { seconds: 600 },
  PorchEnds01: { seconds: 4 },
  PorchFails1: { fails: true },
  PorchBlocks: { seconds: 600, blocked: true },
};

function openTestVideo({ seconds, fails, blocked }) {
  let isBlocked = blocked;
  let hasEnded = false;
  const picture = document.body.appendChild(document.createElement('main'));
  const show = () => {
    if (isBlocked || fails || !state) return;
    const position = Math.min(seconds, positionNow());
    const clock = `${Math.floor(position / 60)}:${String(Math.floor(position % 60)).padStart(2, '0')}`;
    const sign = state.playing ? '▶' : '⏸';
    picture.textContent = `${sign} ${clock}${sound.muted ? ' 🔇' : ''}${captions ? ' [captions]' : ''}`;
    if (position === seconds && !hasEnded) report('ended');
    // Back to false when the video is played again, so that its next end is reported, too.
    hasEnded = position === seconds;
  };
  if (fails) fail("This video can't be played here.");
  else setInterval(show, 100);
  if (blocked) report('blocked');
  return type => {
    if (type === 'retry') isBlocked = false;
    show();
  };
}

function openYouTube() {
  const place = document.body.appendChild(document.createElement('div'));
  let screen = null;
  const tooLate = setTimeout(() => fail('YouTube did not answer. Check your connection.'), YOUTUBE_WITHIN_MS);

  function playOrPause() {
    if (!state.playing) screen.pauseVideo();
    // Playing a video that has ended would start it again.
    else if (screen.getPlayerState() !== window.YT.PlayerState.ENDED) screen.playVideo();
  }
  const apply = {
    audio() {
      screen.setVolume(sound.volume);
      if (sound.muted) screen.mute();
      else screen.unMute();
      // Browsers may have blocked autoplay, but allow it once the video is muted.
      playOrPause();
    },
    cc() {
      if (captions) screen.loadModule('captions');
      else screen.unloadModule('captions');
    },
    // Only this command may seek, not `audio`: the volume changes with every step that someone walks, and the player still
    // reports the old time for a while after seeking.
    sync() {
      if (Math.abs(screen.getCurrentTime() - positionNow()) > DRIFT_SECONDS)
        screen.seekTo(positionNow(), true);
      playOrPause();
    },
    retry: playOrPause,
  };

  window.onYouTubeIframeAPIReady = () => {
    const made = new window.YT.Player(place, {
      host: PRIVATE_YOUTUBE,
      width: '100%',
      height: '100%',
      videoId: state.videoId,
      playerVars: { controls: 0, disablekb: 1, playsinline: 1, rel: 0, start: Math.floor(positionNow()) },
      events: {
        onReady() {
          clearTimeout(tooLate);
          screen = made;
          // If YouTube was slow, this may have been reported as an error.
          problem.remove();
          report('ready');
          for (const type of ['audio', 'cc', 'sync']) apply[type]();
        },
        onStateChange({ data }) {
          if (data === window.YT.PlayerState.ENDED) report('ended');
        },
        onAutoplayBlocked: () => report('blocked'),
        onError({ data }) {
          clearTimeout(tooLate);
          fail(
            data === 101 || data === 150
              ? "The owner of this video doesn't allow it to be played here."
              : "This video can't be played.",
          );
        },
      },
    });
  };
  const script = document.head.appendChild(document.createElement('script'));
  script.onerror = () => {
    clearTimeout(tooLate);
    fail('Could not reach YouTube. Check your connection.');
  };
  script.src = `${YOUTUBE}/iframe_api`;
  return type => screen && apply[type]?.();
}

function handleCommand({ type, ...content }) {
  if (type === 'sync') {
    if (content.revision < state?.revision) return;
    state = { ...content, receivedAt: performance.now() };
    const test = TEST_VIDEOS[state.videoId];
    player ??= test ? openTestVideo(test) : openYouTube();
  } else if (type === 'audio') {
    sound = content;
  } else if (type === 'cc') {
    captions = content.enabled;
  }
  player?.(type);
}

addEventListener('message', ({ source, origin, data }) => {
  if (source !== parent || origin !== parentOrigin) return;
  if (data?.channel === CHANNEL && data.token === token) handleCommand(data);
});
report('ready');
