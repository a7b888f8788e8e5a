import {
  type ComponentType,
  createElement,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useState,
} from 'react';
import { createBackoff } from '../backoff.ts';
import { showToast, type ToastMessage, useToastMessage } from '../notifications/toastMessage.ts';
import { useReloadNeeded } from '../platform/reloadNeeded.ts';
import { type Ahead, type Load, lazyFile } from './lazyCode.ts';

/** After this long, a notice tells the user why something they have opened hasn't appeared yet. */
const SLOW_MS = 5_000;
const FIRST_PAUSE_MS = 4_000;

const NOT_OPENED: ToastMessage = {
  title: "This can't be opened right now",
  text: "Can't reach Quorvel. Check your connection and try again.",
};
const STILL_LOADING: ToastMessage = {
  title: 'Still loading',
  text: 'Your connection is slow or lost. This will open as soon as it has loaded.',
};

/** Shows each notice once for a view, so that a notice that was closed doesn't return with the next try. */
function loadingNotices() {
  let shown: ToastMessage | null = null;
  return {
    show(notice: ToastMessage): void {
      // A banner already offers to reload the page.
      if (useReloadNeeded.getState().isNeeded) return;
      if (shown !== notice) showToast(notice);
      shown = notice;
    },
    hide(): void {
      if (shown && useToastMessage.getState().message === shown) showToast(null);
    },
  };
}

type LazyView<Props> = ReturnType<typeof lazyFile<ComponentType<Props>>>;

/**
 * Returns the view when its code is loaded, and null until then. If loading fails, a view with `onClose` closes, so that the
 * user can open it again. All others keep trying.
 */
function useLazyView<Props extends object>(file: LazyView<Props>, props: Props, isPage: boolean) {
  const [view, setView] = useState(file.getLoaded);
  const getClose = useEffectEvent(() =>
    'onClose' in props && typeof props.onClose === 'function' ? props.onClose : null,
  );
  /** False for views that appear by themselves. They load without notices. */
  const isOpenedByUser = useEffectEvent(
    () => (isPage || getClose() !== null) && navigator.userActivation?.isActive !== false,
  );

  useEffect(() => {
    let isMounted = true;
    const notices = isOpenedByUser() ? loadingNotices() : null;
    const slow = setTimeout(() => notices?.show(STILL_LOADING), SLOW_MS);
    const pauses = createBackoff(FIRST_PAUSE_MS);

    async function load(): Promise<void> {
      while (isMounted) {
        const loaded = await file.load().catch(() => null);
        clearTimeout(slow);
        if (!isMounted) return;
        if (loaded) {
          notices?.hide();
          setView(() => loaded);
          return;
        }
        const close = getClose();
        if (close) {
          close();
          notices?.show(NOT_OPENED);
          return;
        }
        notices?.show(STILL_LOADING);
        await pauses.pause();
      }
    }
    void load();
    return () => {
      isMounted = false;
      clearTimeout(slow);
      pauses.stop();
    };
  }, [file]);
  return view;
}

const lazyView = <Props extends object>(file: LazyView<Props>, placeholder: ReactNode, isPage: boolean) =>
  Object.assign(
    (props: Props) => {
      const View = useLazyView(file, props, isPage);
      return View ? createElement(View, props) : placeholder;
    },
    { preload: file.preload },
  );

/**
 * Use this for a view whose code isn't needed at the start. The code loads when the view is first shown, or in advance. The view
 * must be the file's default export. `preload` loads the code without showing it. For code that isn't a view, use `lazyCode`.
 *
 *   const Settings = lazyComponent(() => import('#settings/Settings.tsx'), 'soon');
 */
export const lazyComponent = <Props extends object>(
  load: Load<ComponentType<Props>>,
  ahead?: Ahead,
  placeholder: ReactNode = null,
) => lazyView(lazyFile(load, ahead), placeholder, false);

/** Like `lazyComponent`, for a page or column, which can't be closed. A notice explains why it is still empty. */
export const lazyPage = <Props extends object>(
  load: Load<ComponentType<Props>>,
  ahead?: Ahead,
  placeholder: ReactNode = null,
) => lazyView(lazyFile(load, ahead), placeholder, true);
