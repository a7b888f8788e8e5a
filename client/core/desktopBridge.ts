import type { NotificationRequest } from './notices/navTarget.ts';

/** What the desktop application offers the page. In browsers and on phones it is absent, so ask for each member. */
export type DesktopBridge = {
  readonly secureStore?: {
    get(key: string): Promise<string | null>;
    set(key: string, value: string): Promise<void>;
    delete(key: string): Promise<void>;
  };
  readonly notifications?: {
    show(request: NotificationRequest): void;
  };
};

declare global {
  var quorvel: DesktopBridge | undefined;
}

export const desktopBridge = (): DesktopBridge => globalThis.quorvel ?? {};
