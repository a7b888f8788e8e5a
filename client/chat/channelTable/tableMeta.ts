import { create } from 'zustand';
import type { TableKind } from './tableRules.ts';

/** Shown in the header of a table's channel. */
export type ChannelTableMeta = { readonly kind: TableKind; readonly count: number };

/** Tables on screen, by channel id. */
export const useTableMeta = create<Readonly<Record<string, ChannelTableMeta | undefined>>>()(() => ({}));
