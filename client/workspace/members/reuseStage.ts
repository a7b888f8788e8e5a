import type { CreateSidebarStage, SidebarStage } from '#characters/stage/sidebarStage.ts';
import { useAuth } from '#core/session/auth.ts';

/** Time for which an unused stage is kept. */
const REUSE_MS = 60_000;

type OpenStage = {
  /** The element with the drawing. It moves into each new container. */
  readonly host: HTMLElement;
  readonly stage: SidebarStage;
  readonly userId: string | undefined;
  hasFailed: boolean;
  onError(message: string): void;
};

/**
 * Reuses the stage that was closed last, with the people on it. Creating a new one takes a third of the time needed to
 * return from Home to a server.
 */
export function reuseStage(create: CreateSidebarStage): CreateSidebarStage {
  let unused: OpenStage | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  function discard(): void {
    clearTimeout(timer);
    unused?.stage.dispose();
    unused = null;
  }

  async function open(container: HTMLElement, onError: OpenStage['onError']): Promise<OpenStage> {
    const host = document.createElement('div');
    host.style.height = '100%';
    // Add the element first, because the scene measures its container immediately.
    container.append(host);
    const state = { hasFailed: false, onError };
    const stage = await create(host, message => {
      state.hasFailed = message !== '';
      state.onError(message);
    });
    return Object.assign(state, { host, stage, userId: useAuth.getState().user?.id });
  }

  return async (container, onError) => {
    if (unused?.hasFailed || unused?.userId !== useAuth.getState().user?.id) discard();
    const reused = unused;
    unused = null;
    clearTimeout(timer);
    const opened = reused ?? (await open(container, onError));
    opened.onError = onError;
    container.append(opened.host);
    return {
      ...opened.stage,
      dispose() {
        opened.host.remove();
        opened.stage.setPaused(true);
        discard();
        unused = opened;
        if (opened.hasFailed) discard();
        else timer = setTimeout(discard, REUSE_MS);
      },
    };
  };
}
