import type { DenItem, DenLayout, DenWall } from '#contract/places/denLayout.ts';
import { DEN_INTERACTIONS } from '#rules/den/furniture/interactions.ts';
import { isStyledDoor } from '#rules/den/room/walls.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { DenMarks } from '../denRoom.ts';
import type { DenServices } from '../loungeScene.ts';

/** An action that the user can do in a den, by standing next to a thing or by clicking it. */
export type DenUse = {
  /** Text of the prompt. */
  label(): string;
  /** Text next to the pointer. */
  tip(): string;
  /** True if the action doesn't open anything, so that the mouse can keep turning the camera. */
  readonly isInstant: boolean;
  /** True if the action is available at the moment. */
  isOffered(): boolean;
  run(): void;
};

/** An action, and the position in the room where it is offered. */
export type PlacedUse = FloorPoint & { readonly height: number; readonly use: DenUse };

type DenUsesOptions = {
  readonly services: DenServices;
  canOpenDashboard(): boolean;
  isDoorClosed(wall: number): boolean;
  toggleDoor(wall: number): void;
};

/** Actions that don't open anything. */
const INSTANT = ['confetti', 'feed'];

/** Finds the actions for the things in a den. Things whose callback is missing can't be used. */
export function createDenUses({ services, canOpenDashboard, isDoorClosed, toggleDoor }: DenUsesOptions) {
  const { onOpenDashboard, onOpenMemories, onOpenMusic, onDenAction } = services;
  const always = (text: string) => () => text;
  /** False while the owner is decorating, when only doors can be used. */
  const isLivedIn = () => !services.isDecorating?.();

  const action = (name: string, index: number): DenUse | undefined => {
    const row = Object.values(DEN_INTERACTIONS).find(interaction => interaction.action === name);
    if (!row || !onDenAction) return undefined;
    return {
      label: always(row.use),
      tip: always(row.tip),
      isInstant: INSTANT.includes(name),
      isOffered: isLivedIn,
      run: () => onDenAction(name, index),
    };
  };
  const music = (isJukebox: boolean): DenUse | undefined =>
    onOpenMusic && {
      label: always('🎵 Play music'),
      tip: always(isJukebox ? '🎵 Jukebox · click for music' : '🎵 Record player · click for music'),
      isInstant: false,
      isOffered: isLivedIn,
      run: () => onOpenMusic(),
    };
  const memories = (board?: number): DenUse | undefined =>
    onOpenMemories && {
      label: always('🖼️ View photos'),
      tip: always('🖼️ Photo board · click to open'),
      isInstant: false,
      isOffered: isLivedIn,
      run: () => onOpenMemories(board),
    };
  const dashboard = (): DenUse | undefined =>
    onOpenDashboard && {
      label: always('📡 Open dashboard'),
      tip: always('📡 Click to open the dashboard'),
      isInstant: false,
      isOffered: () => isLivedIn() && canOpenDashboard(),
      run: () => onOpenDashboard(),
    };
  const door = (wall: number): DenUse => ({
    label: () => (isDoorClosed(wall) ? '🚪 Open door' : '🚪 Close door'),
    tip: () => (isDoorClosed(wall) ? '🚪 Click or press E to open' : '🚪 Click or press E to close'),
    isInstant: true,
    isOffered: () => true,
    run: () => toggleDoor(wall),
  });

  function placedUse(item: DenItem, index: number): readonly [height: number, use: DenUse | undefined] {
    switch (item.type) {
      case 'recordPlayer':
      case 'jukebox':
        return [1.1, music(item.type === 'jukebox')];
      case 'photoBoard':
        return [2.1, memories(item.pins ? index : undefined)];
      case 'socialRadar':
        return [2.7, dashboard()];
      case 'desk':
        return [1.3, dashboard()];
      default: {
        const interaction = DEN_INTERACTIONS[item.type];
        return [1.1, interaction && action(interaction.action, index)];
      }
    }
  }
  const getMiddle = ({ x1, z1, x2, z2 }: DenWall): FloorPoint => ({ x: (x1 + x2) / 2, z: (z1 + z2) / 2 });

  function marked(marks: DenMarks): DenUse | undefined {
    if (marks.denMemories) return memories(marks.denBoard);
    if (marks.denAction) return action(marks.denAction.action, marks.denAction.index);
    if (marks.denMusic) return music(marks.denJukebox === true);
    if (marks.denDashboard) return dashboard();
    return marks.denDoor === undefined ? undefined : door(marks.denDoor);
  }

  return {
    /** Returns the actions for everything that the user can walk up to. */
    placedIn({ items, walls }: Pick<DenLayout, 'items' | 'walls'>): readonly PlacedUse[] {
      return [
        ...items.flatMap((item, index) => {
          const [height, use] = placedUse(item, index);
          return use ? [{ x: item.x, z: item.z, height, use }] : [];
        }),
        ...(walls ?? []).flatMap((wall, index) =>
          isStyledDoor(wall) ? [{ ...getMiddle(wall), height: 1.6, use: door(index) }] : [],
        ),
      ];
    },
    /** Returns the action for a click on a mesh with these marks. */
    ofMarks(marks: DenMarks): DenUse | undefined {
      const use = marked(marks);
      return use?.isOffered() ? use : undefined;
    },
  };
}

export type DenUses = ReturnType<typeof createDenUses>;
