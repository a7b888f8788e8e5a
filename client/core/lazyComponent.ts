import {
  type ComponentType,
  createElement,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useState,
} from 'react';
import { ignoreFailure, singleFlight, wait } from './async.ts';
import { backoff } from './backoff.ts';
import { type News, tellNews, useNews } from './notifications/news.ts';
import { reloadApp } from './platform/reloadApp.ts';
import { leaveForNextPage, takeLeft } from './storage.ts';
import { raise } from './windowEvents.ts';

const isViewFile = (part: unknown): part is { readonly default: never } =>
  typeof part === 'object' && part !== null && 'default' in part;

/**
 * Some browsers remember that a module could not be loaded, and never ask for its address again. Those name it in
 * their error, so it can be asked for under another one.
 */
async function importUnderAnotherName(failure: unknown) {
  const [address] = /https?:\S+/.exec(String(failure)) ?? [];
  if (!address) throw failure;
  const url = new URL(address);
  url.searchParams.set('again', String(Date.now()));
  const file = await import(/* @vite-ignore */ url.href);
  if ('default' in file) return file;
  // Other code shares the file, which then holds the view's module as one of its exports.
  const views = Object.values<unknown>(file).filter(isViewFile);
  // Where several views share a file, others have asked for its first address too, and only a fresh page helps them all.
  if (views.length > 1) reloadApp();
  const [view] = views;
  if (views.length !== 1 || !view) throw failure;
  return view;
}

/** Loads once it has succeeded, and anew after every failure. */
function lateCode<View>(load: () => Promise<{ readonly default: View }>) {
  let view: View | null = null;
  let hasFailed = false;
  return {
    loaded: () => view,
    load: singleFlight(async () => {
      if (view) return view;
      const file = await load().catch(failure => {
        if (hasFailed) return importUnderAnotherName(failure);
        hasFailed = true;
        throw failure;
      });
      const loaded: View = file.default;
      view = loaded;
      return loaded;
    }),
  };
}

/** Whether the server has another version by now than this page: what the page has not loaded yet is gone for good. */
async function isOutdated(): Promise<boolean> {
  const newest = await fetch('/', { cache: 'no-store' });
  const text = await newest.text();
  // A proxy may answer instead, while the server is down, or a portal.
  if (!newest.ok || !text.includes('<div id="root">')) return false;
  return [...document.querySelectorAll('script[type="module"][src]')].some(
    script => !text.includes(script.getAttribute('src') ?? ''),
  );
}

const RENEWED_KEY = 'quorvel:renewed';
/** Where something between here and the server goes on giving out the old page, that must not begin again and again. */
const RENEW_AGAIN_AFTER_MS = 60_000;
export const isRenewed = takeLeft(RENEWED_KEY) !== null;

/** After code could not be loaded: asks for a fresh page if nothing else helps. Somebody with unsaved work is asked first. */
const renewIfOutdated = singleFlight(async () => {
  if (isRenewed && performance.now() < RENEW_AGAIN_AFTER_MS) return;
  const isOld = await isOutdated().catch(() => false);
  if (!isOld) return;
  if (!raise('quorvel:outdated')) {
    if (isMissingNews(useNews.getState().news)) tellNews(AFTER_TALK);
    return;
  }
  leaveForNextPage(RENEWED_KEY, 'yes');
  location.reload();
});

/** Views that cannot be closed stand empty until their code is here. All of them try again together. */
const tries = backoff(4_000);
const nextTry = singleFlight(() => {
  void renewIfOutdated();
  return tries.pause();
});

/** After this long, somebody who has opened something is told why it is not there. */
const LATE_MS = 5_000;
const NOT_OPENED: News = {
  title: "This can't be opened right now",
  text: "Can't reach Quorvel. Check your connection and try again.",
};
const NOT_YET: News = {
  title: 'Still loading',
  text: "Can't reach Quorvel. This will open as soon as you reconnect.",
};
const AFTER_TALK: News = {
  title: 'Quorvel has been updated',
  text: 'You can open this after you leave your call or voice channel.',
};
const isMissingNews = (news: News | null) => news === NOT_OPENED || news === NOT_YET || news === AFTER_TALK;

/** Whether the view could be closed. */
function close(props: object): boolean {
  if (!('onClose' in props) || typeof props.onClose !== 'function') return false;
  props.onClose();
  return true;
}

function useLateView<View>(
  code: ReturnType<typeof lateCode<View>>,
  props: object,
  isPage: boolean,
): View | null {
  const [view, setView] = useState(code.loaded);
  const giveUp = useEffectEvent(() => close(props));
  /** What appears by itself goes on trying in silence. */
  const isOpened = useEffectEvent(
    () => (isPage || 'onClose' in props) && navigator.userActivation?.isActive !== false,
  );
  useEffect(() => {
    let isThere = true;
    const isAsked = isOpened();
    let told: News | null = null;
    const tell = (news: News) => {
      if (isAsked && told !== news) tellNews(news);
      told = news;
    };
    const late = setTimeout(tell, LATE_MS, NOT_YET);
    async function show(): Promise<void> {
      const loaded = await code.load().catch(() => null);
      clearTimeout(late);
      if (!isThere) return;
      if (loaded) {
        tries.reset();
        setView(() => loaded);
        // Whatever else could not be loaded can be by now.
        if (told && isMissingNews(useNews.getState().news)) tellNews(null);
      } else if (giveUp()) {
        tell(NOT_OPENED);
        void renewIfOutdated();
      } else {
        tell(NOT_YET);
        await nextTry();
        if (isThere) await show();
      }
    }
    void show();
    return () => {
      isThere = false;
      clearTimeout(late);
    };
  }, [code]);
  return view;
}

/** When a view's code is fetched by itself: right after the first picture, or once the start is over. */
type Ahead = 'next' | 'soon';

/** What is still to be fetched by itself. */
const awaited: Record<Ahead, (() => void)[] | null> = { next: [], soon: [] };

/** Called when that moment has come. Each begins in a task of its own, so that a key press never waits for them all. */
export async function fetchAhead(when: Ahead): Promise<void> {
  const preloads = awaited[when] ?? [];
  awaited[when] = null;
  for (const preload of preloads) {
    preload();
    await wait(0);
  }
}

/** Code that is fetched by itself when its moment comes, and again whenever somebody asks until it is here. */
function codeAhead<View>(load: () => Promise<{ readonly default: View }>, when: 'asked' | Ahead) {
  const code = lateCode(load);
  const preload = () => void ignoreFailure(code.load(), 'it is loaded again when it is needed');
  if (when !== 'asked') {
    const others = awaited[when];
    if (others) others.push(preload);
    else preload();
  }
  return { code, preload };
}

/**
 * For code that is no view: gives the function that loads its file's default export. It fails when the code cannot be
 * loaded; and when a new version has replaced the files, the page begins afresh once the caller has dealt with that.
 */
export function lazyCode<Part>(load: () => Promise<{ readonly default: Part }>, when: Ahead) {
  const { code } = codeAhead(load, when);
  return async () => {
    try {
      return await code.load();
    } catch (failure) {
      void renewIfOutdated();
      throw failure;
    }
  };
}

function lateView<Props extends object>(
  { code, preload }: ReturnType<typeof codeAhead<ComponentType<Props>>>,
  meanwhile: ReactNode,
  isPage: boolean,
) {
  return Object.assign(
    (props: Props) => {
      const View = useLateView(code, props, isPage);
      return View ? createElement(View, props) : meanwhile;
    },
    { preload },
  );
}

/**
 * A view whose code, its file's default export, loads when it is first shown; until then it shows nothing. When the
 * code cannot be loaded, the view closes itself, says so to the person, and the next opening tries again. When a
 * new version has replaced the files, the page begins afresh.
 * `preload` fetches the code ahead, and with `next` or `soon` that happens by itself, before somebody wants it.
 * `meanwhile` stands in its place until then.
 *
 *   const Settings = lazyComponent(() => import('#settings/Settings.tsx'));
 */
export const lazyComponent = <Props extends object>(
  load: () => Promise<{ readonly default: ComponentType<Props> }>,
  when: 'asked' | Ahead = 'asked',
  meanwhile: ReactNode = null,
) => lateView(codeAhead(load, when), meanwhile, false);

/** The same for a page or a column, which cannot close: the person who opened it is told why it stands empty. */
export const lazyPage = <Props extends object>(
  load: () => Promise<{ readonly default: ComponentType<Props> }>,
  when: 'asked' | Ahead = 'asked',
) => lateView(codeAhead(load, when), null, true);
