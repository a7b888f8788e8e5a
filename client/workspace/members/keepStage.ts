import type { CreateSidebarStage, SidebarStage } from '#characters/stage/sidebarStage.ts';
import { useAuth } from '#core/session/auth.ts';

/** Time for which an unused stage is kept. */
const KEPT_MS = 60_000;

type Opened = {
  /** Contains the drawing. Moves from one container to the next. */
  readonly host: HTMLElement;
  readonly stage: SidebarStage;
  readonly userId: string | undefined;
  hasFailed: boolean;
  onError(message: string): void;
};

/**
 * Reuses the stage that was closed last, with the people on it. Creating a new one takes a third of the time that it takes
 * to go from Home back to a server.
 */
export function keepStage(create: CreateSidebarStage): CreateSidebarStage {
  let left: Opened | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  function discard(): void {
    clearTimeout(timer);
    left?.stage.dispose();
    left = null;
  }

  async function open(container: HTMLElement, onError: Opened['onError']): Promise<Opened> {
    const host = document.createElement('div');
    host.style.height = '100%';
    // The scene measures its container immediately.
    container.append(host);
    const heard = { hasFailed: false, onError };
    const stage = await create(host, message => {
      heard.hasFailed = message !== '';
      heard.onError(message);
    });
    return Object.assign(heard, { host, stage, userId: useAuth.getState().user?.id });
  }

  return async (container, onError) => {
    if (left?.hasFailed || left?.userId !== useAuth.getState().user?.id) discard();
    const known = left;
    left = null;
    clearTimeout(timer);
    const opened = known ?? (await open(container, onError));
    opened.onError = onError;
    container.append(opened.host);
    return {
      ...opened.stage,
      dispose() {
        opened.host.remove();
        opened.stage.setPaused(true);
        discard();
        left = opened;
        if (opened.hasFailed) discard();
        else timer = setTimeout(discard, KEPT_MS);
      },
    };
  };
}
