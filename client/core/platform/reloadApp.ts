import { desktopBridge } from './desktopBridge.ts';

export function reloadApp(): void {
  try {
    location.reload();
  } catch {
    desktopBridge().app?.restart();
  }
}
