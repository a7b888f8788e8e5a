import { contextBridge, ipcRenderer } from 'electron';
import { makeBridge } from './makeBridge.ts';

/** Runs before the page's scripts and exposes one object to them. The page has no other access to the system. */
contextBridge.exposeInMainWorld(
  'quorvel',
  makeBridge(
    {
      request: (name, args) => ipcRenderer.invoke(name, ...args),
      send: (name, args) => ipcRenderer.send(name, ...args),
      subscribe(name, callback) {
        const listener = (_event: unknown, ...data: readonly unknown[]) => callback(...data);
        ipcRenderer.on(name, listener);
        return () => ipcRenderer.off(name, listener);
      },
    },
    process.platform,
  ),
);
