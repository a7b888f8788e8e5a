import { contextBridge, ipcRenderer } from 'electron';
import { makeBridge } from './makeBridge.ts';

/** Runs before the page, and leaves it one object. The page itself reaches nothing of the system. */
contextBridge.exposeInMainWorld(
  'quorvel',
  makeBridge(
    {
      ask: (name, args) => ipcRenderer.invoke(name, ...args),
      tell: (name, args) => ipcRenderer.send(name, ...args),
      hear(name, callback) {
        const listener = (_event: unknown, ...news: readonly unknown[]) => callback(...news);
        ipcRenderer.on(name, listener);
        return () => ipcRenderer.off(name, listener);
      },
    },
    process.platform,
  ),
);
