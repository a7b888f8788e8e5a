import { vi } from 'vitest';

/**
 * Provides canvases that accept every drawing call, for textures that the test doesn't check. `onCall` receives
 * each call with its values.
 */
export function servePaintableCanvases(onCall?: (call: string, ...values: unknown[]) => void): void {
  const gradient = { addColorStop: () => undefined };
  const answers: Record<string, unknown> = {
    createLinearGradient: () => gradient,
    createRadialGradient: () => gradient,
    createConicGradient: () => gradient,
    measureText: () => ({ width: 0 }),
  };
  const context = new Proxy(answers, {
    get: (known, name: string) => known[name] ?? ((...values: unknown[]) => onCall?.(name, ...values)),
  });
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => context }) });
}
