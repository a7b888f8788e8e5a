import { create } from 'zustand';
import type { TableKind } from './tableRules.ts';

/** Details of a table, shown in its channel's header. */
export type ChannelTableMeta = { readonly kind: TableKind; readonly count: number };

/** Tables on screen, by channel id. */
export const useTableMeta = create<Readonly<Record<string, ChannelTableMeta | undefined>>>()(() => ({}));
