import { create } from 'zustand';

export type HeaderView = {
  readonly kind: 'home' | 'server' | 'settings' | 'admin' | 'room' | 'den';
  readonly title: string;
};

/** The state of the workspace that the title bar shows. The workspace updates it with every change of view. */
type HeaderState = {
  readonly view: HeaderView | null;
  readonly onBack: (() => void) | null;
  readonly onWhatsNew: (() => void) | null;
  /** Number of unread direct messages and incoming friend requests. */
  readonly homeNotif: number;
};

export const useHeader = create<HeaderState>()(() => ({
  view: null,
  onBack: null,
  onWhatsNew: null,
  homeNotif: 0,
}));
