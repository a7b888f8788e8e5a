/*
 * Reads the desktop bridge from a global variable, or returns an empty object where none is set.
 */
import type { DesktopBridge } from '#contract/desktop.ts';

declare global {
  // Only `var` adds a property to the type of `globalThis`.
  var quorvel: DesktopBridge | undefined;
}

export const getDesktopBridge = (): DesktopBridge => globalThis.quorvel ?? {};
