import { create } from 'zustand';

/** True after some code could not be loaded, and only a reload of the page can help. `ReloadBanner` offers that. */
export const useReloadNeeded = create(() => ({ isNeeded: false }));
