import type { DenLayout } from '#contract/places/denLayout.ts';
import { DEN_PRESETS } from '#rules/den/presets.ts';
import type { Database } from '../database.ts';

/** A person's den: as they left it, or as every new one is. */
export const denOf = ({ dens }: Database, ownerId: string): DenLayout =>
  dens.get(ownerId) ?? DEN_PRESETS.readingNook.data;
