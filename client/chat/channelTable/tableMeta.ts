import { create } from 'zustand';
import type { TableKind } from './tableRules.ts';

/** What the column's header says of a table. */
export type ChannelTableMeta = { readonly kind: TableKind; readonly count: number };

/** By channel, for those whose table is on screen. */
export const useTableMeta = create<Readonly<Record<string, ChannelTableMeta | undefined>>>()(() => ({}));
