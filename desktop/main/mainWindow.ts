import { addCrash, mayRestart } from '#core/platform/crashes.ts';
import type { TellPage } from '../bridge/messages.ts';

/** The program's only window, as the shell shows it. */
export type ShellWindow = {
  show(): void;
  hide(): void;
  focus(): void;
  minimize(): void;
  maximize(): void;
  /** Back from minimized. */
  restore(): void;
  unmaximize(): void;
  isMinimized(): boolean;
  isMaximized(): boolean;
  isFocused(): boolean;
  /** Loads the page anew. */
  reload(): void;
  flashFrame(flashes: boolean): void;
  /** Null takes the picture away. */
  setOverlayIcon(picture: string | null, description: string): void;
  setBackgroundThrottling(isSlowed: boolean): void;
  readonly tell: TellPage;
};

export type WindowEvents = {
  /** True: the window stays, and was hidden. */
  staysOnClose(): boolean;
  focus(): void;
  maximized(isMaximized: boolean): void;
  /** A new page has taken the old one's place, be it the same one loaded again. */
  pageChanged(): void;
  /** The page's process has ended by itself, and the window is empty. */
  pageCrashed(): void;
};

/** Opens the window when it is first needed. It lives until the program ends: closing it hides it. */
export function mainWindow(
  open: (events: WindowEvents) => ShellWindow,
  {
    isQuitting,
    pageGone,
  }: {
    isQuitting(): boolean;
    /** What was done for the last page ends. */
    pageGone(): void;
  },
) {
  let opened: ShellWindow | null = null;
  let crashes: ReturnType<typeof addCrash> | null = null;
  let isEmpty = false;
  /** The number of unread messages that the taskbar shows. */
  let shownUnread = 0;

  function fill(): void {
    isEmpty = false;
    opened?.reload();
  }
  /** Opening a window that keeps crashing gives it one more try: nothing in it could be pressed for that. */
  function fillIfEmpty(): void {
    if (isEmpty) fill();
  }

  function close(): void {
    opened?.hide();
    opened?.tell('win:closed');
  }

  function create(): ShellWindow {
    const created = open({
      staysOnClose() {
        if (isQuitting()) return false;
        close();
        return true;
      },
      focus() {
        opened?.flashFrame(false);
        fillIfEmpty();
      },
      pageChanged: pageGone,
      pageCrashed() {
        pageGone();
        crashes = addCrash(crashes);
        isEmpty = true;
        if (mayRestart(crashes)) fill();
      },
      maximized: isMaximized => opened?.tell('win:maximized', isMaximized),
    });
    opened = created;
    return created;
  }

  const tell: TellPage = (name, ...news) => opened?.tell(name, ...news);

  return {
    /** Null before the start and while nothing has been shown yet. */
    current: () => opened,
    tell,
    create,
    /** The page goes on, and learns that nobody sees it. */
    close,
    show(): void {
      if (!opened) {
        create();
        return;
      }
      fillIfEmpty();
      if (opened.isMinimized()) opened.restore();
      opened.show();
      opened.focus();
    },
    toggleMaximize(): void {
      if (opened?.isMaximized()) opened.unmaximize();
      else opened?.maximize();
    },
    /** The number of unread messages at the taskbar's icon. */
    showUnread(unread: number, picture: string | null | undefined): void {
      const hasNews = unread > 0 && Boolean(picture);
      opened?.setOverlayIcon(hasNews ? (picture ?? null) : null, hasNews ? `${unread} unread` : '');
      // A smaller count means that some were read, here or on another device: no flash for that.
      if (!hasNews) opened?.flashFrame(false);
      else if (unread > shownUnread && !opened?.isFocused()) opened?.flashFrame(true);
      shownUnread = unread;
    },
  };
}
