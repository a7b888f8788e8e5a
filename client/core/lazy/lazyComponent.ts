import {
  type ComponentType,
  createElement,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useState,
} from 'react';
import { createBackoff } from '../backoff.ts';
import { showToast } from '../notifications/toastMessage.ts';
import { useReloadNeeded } from '../platform/reloadNeeded.ts';
import { type Ahead, type Load, lazyFile } from './lazyCode.ts';

const FIRST_PAUSE_MS = 4_000;

type LazyView<Props> = ReturnType<typeof lazyFile<ComponentType<Props>>>;

/**
 * Returns the view when its code is loaded, and null until then. If loading fails, a view with `onClose` closes, so that the
 * user can open it again. All others keep trying.
 */
function useLazyView<Props extends object>(file: LazyView<Props>, props: Props) {
  const [view, setView] = useState(file.getLoaded);
  const getClose = useEffectEvent(() =>
    'onClose' in props && typeof props.onClose === 'function' ? props.onClose : null,
  );

  useEffect(() => {
    let isMounted = true;
    const pauses = createBackoff(FIRST_PAUSE_MS);

    async function load(): Promise<void> {
      while (isMounted) {
        const loaded = await file.load().catch(() => null);
        if (!isMounted) return;
        if (loaded) return setView(() => loaded);
        const close = getClose();
        if (close) {
          close();
          // A banner already asks for a reload if one is needed.
          if (!useReloadNeeded.getState().isNeeded)
            showToast({
              title: "This can't be opened right now",
              text: "Can't reach Quorvel. Check your connection and try again.",
            });
          return;
        }
        await pauses.pause();
      }
    }
    void load();
    return () => {
      isMounted = false;
      pauses.stop();
    };
  }, [file]);
  return view;
}

/**
 * Use this for a view whose code isn't needed at the start. The code loads when the view is first shown, or in advance. The view
 * must be the file's default export. `preload` loads the code without showing it. For code that isn't a view, use `lazyCode`.
 *
 *   const Settings = lazyComponent(() => import('#settings/Settings.tsx'), 'soon');
 */
export function lazyComponent<Props extends object>(
  load: Load<ComponentType<Props>>,
  ahead?: Ahead,
  placeholder: ReactNode = null,
) {
  const file = lazyFile(load, ahead);
  return Object.assign(
    (props: Props) => {
      const View = useLazyView(file, props);
      return View ? createElement(View, props) : placeholder;
    },
    { preload: file.preload },
  );
}
