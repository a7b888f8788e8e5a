/*
 * Checks that each type of furniture in the catalogue has a builder that produces something. It
 * places one piece of every type with the real builders, combined in the same order as in
 * `buildDenRoom`, but without walls, lights or merging. A type that is added to the catalogue
 * without a builder makes this test fail.
 */
import { Group } from 'three';
import { beforeEach, expect, test } from 'vitest';
import type { DenItem } from '#contract/places/denLayout.ts';
import { createRoomKit } from '#rooms/themes/kit/roomKit.ts';
import { servePaintableCanvases } from '#rooms/themes/testing/paintableCanvases.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { isKeyOf } from '#rules/keys.ts';
import { placeItem } from './placeItem.ts';
import { createPropBuilders } from './props/propBuilders.ts';
import { createShowcaseProps } from './showcase/showcaseProps.ts';
import { createBuildMemory } from './toolkit/buildMemory.ts';
import { createPropToolkit } from './toolkit/propToolkit.ts';

beforeEach(() => servePaintableCanvases());

test('every piece in the catalogue can be added to a den', () => {
  // Taken from the catalogue itself, so new types are covered without changing the test.
  const items = Object.keys(DEN_CATALOG)
    .filter(type => isKeyOf(DEN_CATALOG, type))
    .map((type): DenItem => ({ type, x: 0, z: 0, rot: 0 }));
  const root = new Group();
  const kit = createRoomKit(root, new Group(), 1);
  const tools = createPropToolkit({
    kit,
    den: { ...defaultDen(), items },
    memory: createBuildMemory(),
    onError: () => undefined,
    isDisposed: () => false,
  });
  const showcase = createShowcaseProps(tools, { root, wallHeight: 3.4, ceilingDecor: [] });
  const builders = { ...createPropBuilders(tools), ...showcase.builders };
  // Collects all failing pieces instead of stopping at the first, so the final comparison names
  // each type.
  const missing = items.filter(item => {
    const build = builders[item.type];
    return !build || placeItem(kit, tools, build, item).children.length === 0;
  });
  expect(missing.map(({ type }) => type)).toEqual([]);
});
