import type { Group } from 'three';
import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import type { RoomPhoto } from '#contract/places/rooms.ts';
import { getDenPhotos } from '#rooms/currentDen.ts';
import type { DenMarks } from '#rooms/scene/denRoom.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { DEN_INTERACTIONS } from '#rules/den/furniture/interactions.ts';
import { isKnownItem } from '#rules/den/furniture/itemFields.ts';
import { mountedWallIndex } from '#rules/den/placement/wallFaces.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { floorLayers } from './floorLayers.ts';
import type { Hints } from './living/hints.ts';
import { placeItem } from './placeItem.ts';
import type { DenSite } from './shell/site.ts';
import type { PropBuilders } from './toolkit/propToolkit.ts';

const BLOCKED_HEIGHT = 1.2;
/** Only the table itself blocks the way, so that people can reach its chairs. */
const GAME_TABLE_SIDE = 1.5;

/** Returns what a click on a piece does; null for most pieces. */
function getMarks(item: DenItem, index: number): DenMarks | null {
  const { type } = item;
  if (type === 'photoBoard') return { denMemories: true, ...(index >= 0 && { denBoard: index }) };
  if (type === 'recordPlayer') return { denMusic: true };
  if (type === 'jukebox') return { denMusic: true, denJukebox: true };
  const action = DEN_INTERACTIONS[type]?.action;
  return action ? { denAction: { action, index } } : null;
}

/** True for pieces without a shadow on the floor: those that hang on a wall, and those with a shadow of their own. */
const isWithoutShadow = ({ type }: DenItem) => {
  const { wall, passable } = DEN_CATALOG[type];
  return type === 'discoFloor' || type === 'nightstand' || (wall && passable);
};

/** Shows the den's photos on a board automatically, until the owner adds a photo board for the first time. */
function automaticBoard(den: DenLayout, photos: readonly RoomPhoto[]): readonly DenItem[] {
  const hasBoard = den.photoBoardInitialized || den.items.some(({ type }) => type === 'photoBoard');
  if (hasBoard || photos.length === 0) return [];
  const pins = photos.map(({ imageUrl, text }) => ({ imageUrl, caption: text }));
  return [{ type: 'photoBoard', x: 0.06 - denHalfSize(den), z: 3, rot: 1, pins }];
}

/** Adds the furniture to a den. Each piece also gets its shadow, its hint, its click action and its collision box. */
export function furnish({ den, kit, tools }: DenSite, builders: PropBuilders, hints: Hints) {
  const items = [...den.items, ...automaticBoard(den, getDenPhotos())].filter(isKnownItem);
  const layers = floorLayers(items);
  const hung = kit.keepTogether(kit.group(0, 0, 0));
  const marked: { readonly group: Group; readonly marks: DenMarks }[] = [];

  function addHints({ type }: DenItem, group: Group): void {
    const interaction = DEN_INTERACTIONS[type];
    if (interaction) hints.add(group, interaction.emoji, interaction.hintY);
    if (type === 'photoBoard') hints.add(group, '🖼️', 0.88);
    if (type === 'recordPlayer') hints.addForMusic(group, 1.05);
    if (type === 'jukebox') hints.addForMusic(group, 2.35);
    if (type === 'desk') hints.addForDashboard(group, 1.5);
    if (type === 'socialRadar') hints.addForDashboard(group, 3.35);
  }
  function block({ type, x, z, rot }: DenItem): void {
    const { w, d, passable } = DEN_CATALOG[type];
    const isGameTable = type === 'gameTable';
    if (passable && !isGameTable) return;
    const [width, depth] = isGameTable ? [GAME_TABLE_SIDE, GAME_TABLE_SIDE] : [w, d];
    kit.collider([width, BLOCKED_HEIGHT, depth], [x, BLOCKED_HEIGHT / 2, z], (rot * Math.PI) / 2);
  }

  items.forEach((item, at) => {
    const build = builders[item.type];
    const layer = layers[at];
    if (!build || !layer) return;
    const { w, d, heightRange } = DEN_CATALOG[item.type];
    const group = placeItem(kit, tools, build, item);
    group.position.y += layer.lift;
    if (heightRange && mountedWallIndex(item, den.walls) >= 0) hung.add(group);
    if (!isWithoutShadow(item))
      kit.contactShadow(item.x, item.z, w * 1.1, d * 1.2, (item.rot * Math.PI) / 2).position.y = layer.shadow;
    const marks = getMarks(item, den.items.indexOf(item));
    if (marks) marked.push({ group: kit.keepTogether(group), marks });
    addHints(item, group);
    block(item);
  });
  return {
    /** Pieces that hang on the interior walls. */
    hung,
    /** Pieces that respond to clicks. */
    marked,
  };
}
