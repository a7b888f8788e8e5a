import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useShallow } from 'zustand/react/shallow';
import { combineStops } from '#core/listeners.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { isNativeAndroid } from '#core/platform/platform.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useTemporary } from '#core/time/useTemporary.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { useCallFocus } from '../callFocus.ts';
import { setPinnedVideoTracks } from '../stage/videoRetention.ts';
import { useCall } from '../stores/call.ts';
import { SHOWN_FOR_MS } from '../stores/shortNotice.ts';
import { getTalk } from '../stores/talkOf.ts';
import { useVoice } from '../stores/voice.ts';
import TalkNotice from '../TalkNotice.tsx';
import type { TalkKind } from '../talk/talkState.ts';
import styles from './floatingPicture.module.css';
import { createReturnCheck, type FloatingSource, getCallSource, getChannelSource } from './floatingSource.ts';
import {
  canPictureInPicture,
  enterPictureInPicture,
  exitPictureInPicture,
  subscribePictureInPicture,
} from './pictureInPicture.ts';
import { returnToTalk } from './returnToTalk.ts';

function getCurrentSource(talkKind: TalkKind): FloatingSource | null {
  const { hiddenVideoUsers } = useSettings.getState();
  return talkKind === 'direct'
    ? getCallSource(useCall.getState(), hiddenVideoUsers)
    : getChannelSource(useVoice.getState(), hiddenVideoUsers);
}

/**
 * Returns the talk and video that picture-in-picture shows, or would show if it opened now. The talk that the user last
 * looked at comes first, unless only their other talk has a video.
 */
function useFloatingSource(): FloatingSource | null {
  const preferred = useCallFocus(state => state.preferred);
  const hiddenVideoUsers = useSettings(state => state.hiddenVideoUsers);
  const call = useCall(useShallow(state => getCallSource(state, hiddenVideoUsers)));
  const channel = useVoice(useShallow(state => getChannelSource(state, hiddenVideoUsers)));
  const [first, second] = preferred === 'direct' ? [call, channel] : [channel, call];
  if (!isNativeAndroid && !first?.stream && second?.stream) return second;
  return first ?? second;
}

/** Plays the video tracks of a stream, without its sound, even when they change. Returns a function that stops it. */
function playVideo(video: HTMLVideoElement, stream: MediaStream): () => void {
  const bound = new MediaStream(stream.getVideoTracks());
  const follow = ({ type, track }: MediaStreamTrackEvent) => {
    if (track.kind !== 'video') return;
    if (type === 'addtrack') bound.addTrack(track);
    else bound.removeTrack(track);
  };
  stream.addEventListener('addtrack', follow);
  stream.addEventListener('removetrack', follow);
  video.srcObject = bound;
  video
    .play()
    .catch(error => console.warn('[call-pip] Video playback is waiting for user interaction', error));
  return () => {
    stream.removeEventListener('addtrack', follow);
    stream.removeEventListener('removetrack', follow);
    if (video.srcObject === bound) video.srcObject = null;
  };
}

const REFUSED_TEXT = 'This browser could not open picture-in-picture for the live call.';

/** Time for the video to return after someone has reconnected. */
const MAX_RETURN_MS = 3_000;

/** Shows a video from the talk in front of all windows while the user works elsewhere. */
export default function FloatingPicture({ isTalking }: { isTalking: boolean }) {
  const video = useRef<HTMLVideoElement>(null);
  const [isFloating, setIsFloating] = useState(false);
  const source = useFloatingSource();
  const stream = source?.stream ?? null;
  const [notice, showNotice] = useTemporary<string | null>(SHOWN_FOR_MS);

  useEffect(() => {
    const element = video.current;
    return element && stream ? playVideo(element, stream) : undefined;
  }, [stream]);

  useEffect(() => {
    setPinnedVideoTracks(isFloating && stream ? stream.getVideoTracks() : []);
    return () => setPinnedVideoTracks([]);
  }, [isFloating, stream]);
  /**
   * Returns true if the last video will soon be back. Only wait for such a video: until the window closes, it shows the
   * last frame, and someone may have turned off their camera in order not to be seen.
   */
  const willReturn = useRef<() => boolean>(() => false);
  useEffect(() => {
    if (source?.stream) willReturn.current = createReturnCheck(() => getTalk(source.talkKind), source.stream);
  }, [source]);
  useEffect(() => {
    if (!isFloating || stream || isNativeAndroid) return;
    const close = () => {
      // Set this before the window has closed. Otherwise a video that arrives in the meantime would take the user away
      // from where they are writing.
      setIsFloating(false);
      if (video.current)
        exitPictureInPicture(video.current).catch(error =>
          console.warn('[call-pip] Could not close PiP', error),
        );
    };
    const timer = setTimeout(close, isTalking && willReturn.current() ? MAX_RETURN_MS : 0);
    return () => clearTimeout(timer);
  }, [isFloating, stream, isTalking]);

  usePhoneWindow(isTalking, {
    onOpen: setIsFloating,
    onReturn: () => source && returnToTalk(source),
    onNotice: showNotice,
  });

  /** The talk to return to after the user has closed the floating window. */
  const [returnTo, setReturnTo] = useState<FloatingSource | null>(null);
  useEffect(() => {
    if (!returnTo) return;
    // Wait while the user is working in another window.
    const returnWhenVisible = () => {
      if (!document.hasFocus() || document.hidden) return;
      setReturnTo(null);
      returnToTalk(returnTo);
    };
    returnWhenVisible();
    window.addEventListener('focus', returnWhenVisible);
    document.addEventListener('visibilitychange', returnWhenVisible);
    return () => {
      window.removeEventListener('focus', returnWhenVisible);
      document.removeEventListener('visibilitychange', returnWhenVisible);
    };
  }, [returnTo]);

  const openWindow = useEffectEvent(async (talkKind: TalkKind) => {
    const element = video.current;
    if (!element) return;
    if (!getCurrentSource(talkKind)?.stream) {
      showNotice('Turn on or select a remote video to use picture-in-picture.');
      return;
    }
    // Render now, so that the element has the video of that talk. Changing it later would interrupt opening the window.
    flushSync(() => useCallFocus.setState({ preferred: talkKind }));
    let hasFailedImmediately = true;
    try {
      // Browsers only open picture-in-picture right after a press, so don't wait unless the video hasn't loaded yet.
      const entering =
        element.readyState < HTMLMediaElement.HAVE_METADATA
          ? element.play().then(() => enterPictureInPicture(element))
          : enterPictureInPicture(element);
      hasFailedImmediately = false;
      await entering;
    } catch (error) {
      console.warn('[call-pip] Could not enter PiP', error);
      showNotice(hasFailedImmediately ? REFUSED_TEXT : `${REFUSED_TEXT} Keep Quorvel open to watch it.`);
    }
  });
  useEffect(() => {
    const element = video.current;
    if (!element || !isTalking || isNativeAndroid) return;
    const open = (talkKind: TalkKind) => void openWindow(talkKind);
    // Some browsers only know whether picture-in-picture is possible once the element has a video.
    const updateAvailability = () =>
      useCallFocus.setState({ open: canPictureInPicture(element) ? open : null });
    updateAvailability();
    element.addEventListener('loadedmetadata', updateAvailability);
    return () => {
      element.removeEventListener('loadedmetadata', updateAvailability);
      useCallFocus.setState({ open: null });
    };
  }, [isTalking]);
  const onFloat = useEffectEvent((isOpen: boolean) => {
    setIsFloating(isOpen);
    // If the video has ended by itself, the user stays where they are.
    setReturnTo(!isOpen && isFloating && stream ? source : null);
  });
  useEffect(() => {
    const element = video.current;
    if (!element || isNativeAndroid) return;
    const stop = subscribePictureInPicture(element, isOpen => onFloat(isOpen));
    return () => {
      stop();
      exitPictureInPicture(element).catch(error =>
        console.warn('[call-pip] Could not close PiP on cleanup', error),
      );
    };
  }, []);

  return (
    <>
      <div className={styles.surface} aria-hidden={!(isNativeAndroid && isFloating)}>
        <video ref={video} muted playsInline />
        {!stream && (
          <div className={styles.person}>
            <Avatar
              name={source?.name ?? 'Quorvel'}
              src={source?.avatarUrl && getMediaUrl(source.avatarUrl)}
              color={source?.color}
              size={96}
            />
            <b className="heading">{source?.name ?? 'Call ended'}</b>
          </div>
        )}
      </div>
      {notice && <TalkNotice text={notice} />}
    </>
  );
}

type PhoneWindow = {
  onOpen(isOpen: boolean): void;
  onReturn(): void;
  onNotice(text: string): void;
};

/** Lets Android open a floating window when the user leaves the app during a call, and handles the window's events. */
function usePhoneWindow(isTalking: boolean, on: PhoneWindow): void {
  const notify = useEffectEvent(on.onNotice);
  const open = useEffectEvent((isOpen: boolean) => {
    document.body.classList.toggle('call-pip-native', isOpen);
    on.onOpen(isOpen);
  });
  const goBack = useEffectEvent(on.onReturn);
  useEffect(() => {
    if (!isNativeAndroid || !isTalking) return;
    const configure = async (enabled: boolean) => {
      const { CallPictureInPicture } = await import('./nativePictureInPicture.ts');
      return (await CallPictureInPicture.configure({ enabled })).supported;
    };
    configure(true).then(
      isSupported => {
        if (!isSupported)
          notify(
            'Floating call windows are unavailable. Android 8+ and permission to use picture-in-picture are required.',
          );
      },
      error => {
        console.warn('[call-pip] Android PiP configuration failed', error);
        notify('Could not enable the floating call window on this device.');
      },
    );
    return () => {
      configure(false).catch(error => console.warn('[call-pip] Could not disable Android PiP', error));
    };
  }, [isTalking]);
  useEffect(() => {
    if (!isNativeAndroid) return;
    const stop = combineStops([
      subscribeWindowEvent('quorvel:call-pip', ({ detail }) => open(detail.active)),
      subscribeWindowEvent('quorvel:call-pip-return', () => goBack()),
    ]);
    return () => {
      stop();
      document.body.classList.remove('call-pip-native');
    };
  }, []);
}
