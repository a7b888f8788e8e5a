import { addCrash, canRestart } from '#core/platform/crashes.ts';
import type { SendToPage } from '../bridge/messages.ts';

/** The program's only window. */
export type ShellWindow = {
  show(): void;
  hide(): void;
  focus(): void;
  minimize(): void;
  maximize(): void;
  restore(): void;
  unmaximize(): void;
  isMinimized(): boolean;
  isMaximized(): boolean;
  isFocused(): boolean;
  reload(): void;
  flashFrame(flashes: boolean): void;
  /** Null removes the icon. */
  setOverlayIcon(picture: string | null, description: string): void;
  setBackgroundThrottling(isSlowed: boolean): void;
  readonly send: SendToPage;
};

export type WindowEvents = {
  /** Returns true if the window was only hidden and must not close. */
  staysOnClose(): boolean;
  focus(): void;
  maximized(isMaximized: boolean): void;
  /** Called after every navigation, including reloads. */
  pageChanged(): void;
  /** Called when the page's process has crashed and the window is empty. */
  pageCrashed(): void;
};

/** Opens the window when it is first needed. Closing it only hides it: it exists until the program quits. */
export function mainWindow(
  open: (events: WindowEvents) => ShellWindow,
  {
    isQuitting,
    pageGone,
  }: {
    isQuitting(): boolean;
    /** Called when the page was reloaded or has crashed. Everything that was running for it must stop. */
    pageGone(): void;
  },
) {
  let opened: ShellWindow | null = null;
  let crashes: ReturnType<typeof addCrash> | null = null;
  let isEmpty = false;
  let shownUnread = 0;

  function fill(): void {
    isEmpty = false;
    opened?.reload();
  }
  /** Reloads an empty window when the user opens it, since there is nothing in it to click. */
  function fillIfEmpty(): void {
    if (isEmpty) fill();
  }

  const close = () => opened?.hide();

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
        if (canRestart(crashes)) fill();
      },
      maximized: isMaximized => opened?.send('win:maximized', isMaximized),
    });
    opened = created;
    return created;
  }

  const send: SendToPage = (name, ...data) => opened?.send(name, ...data);

  return {
    /** Null until the window is opened for the first time. */
    current: () => opened,
    send,
    create,
    /** Hides the window and notifies the page, which keeps running. */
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
    showUnread(unread: number, picture: string | null): void {
      const icon = unread > 0 ? picture : null;
      opened?.setOverlayIcon(icon, icon ? `${unread} unread` : '');
      // Flashes only if the number went up. A lower number means that the user has read some, here or on another device.
      if (!icon) opened?.flashFrame(false);
      else if (unread > shownUnread && !opened?.isFocused()) opened?.flashFrame(true);
      shownUnread = unread;
    },
  };
}
