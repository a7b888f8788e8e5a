/**
 * The document of a den: one user's own decoratable room. Metres on the floor plan, origin in the room's centre,
 * +x east, +z south. `rot` counts quarter turns: 0 faces south, 1 east, 2 north, 3 west. Colours are `#rrggbb`.
 * An optional field that is null counts as absent, and takes its default.
 */

export type DenPresetId = 'readingNook' | 'rainyCabin' | 'rooftop' | 'cafe' | 'greenhouse';
export type DenMoodId = 'warm' | 'golden' | 'dusk' | 'night';
export type DenView = 'forest' | 'rain' | 'city' | 'garden' | 'sea';
export type DenWeather = 'clear' | 'rain' | 'snow' | 'storm';
export type FloorStyle =
  'planks' | 'parquet' | 'tiles' | 'checker' | 'marble' | 'stone' | 'carpet' | 'concrete';
export type WallStyle = 'wallpaper' | 'paint' | 'brick' | 'tiles' | 'stripes' | 'panels';
export type CeilingStyle = 'beams' | 'plain' | 'wood' | 'coffered';
export type DoorStyle = 'open' | 'wood' | 'glass' | 'double' | 'sliding' | 'curtain';
export type WallName = 'S' | 'N' | 'E' | 'W';
export type QuarterTurns = 0 | 1 | 2 | 3;

// biome-ignore format: a list of names reads best in paragraphs
export type DenItemType =
  | 'sofa' | 'armchair' | 'gamingChair' | 'beanbag' | 'windowSeat' | 'bed'
  | 'coffeeTable' | 'sideTable' | 'desk' | 'gameTable' | 'nightstand' | 'recordPlayer'
  | 'wardrobe' | 'bookshelf' | 'displayShelf'
  | 'tvStand' | 'piano' | 'ottoman' | 'sideboard' | 'fishTank' | 'wallMirror' | 'grandfatherClock'
  | 'kitchenCounter' | 'kitchenSink' | 'stove' | 'fridge' | 'pantry' | 'kitchenIsland' | 'diningTable'
  | 'diningChair' | 'barStool'
  | 'bathtub' | 'toilet' | 'bathroomSink' | 'shower' | 'washingMachine' | 'bathMat'
  | 'plant' | 'tallPlant' | 'figTree'
  | 'floorLamp' | 'stringLights' | 'candles' | 'firepit' | 'lavaLamp' | 'planetarium'
  | 'catBed' | 'plushie' | 'rugRound' | 'rugRect'
  | 'wallShelf' | 'wallArt' | 'photoBoard' | 'socialRadar' | 'wallLabel' | 'clock' | 'fireplace'
  | 'trophyCase' | 'arcade' | 'globe' | 'statue' | 'vase' | 'telescope' | 'neonSign' | 'poster'
  | 'jukebox' | 'discoFloor' | 'confettiCannon' | 'mailbox' | 'photoBooth';

// biome-ignore format: a list of names reads best in paragraphs
export type ShelfPropId =
  | 'book' | 'bookStack' | 'gameCase' | 'disc' | 'controller' | 'trophy' | 'starTrophy' | 'medal' | 'plaque'
  | 'card' | 'figurine' | 'plant' | 'candle' | 'cards' | 'crystal' | 'vinyl' | 'mug';

/** How a picture fills its frame. */
export type ImageCrop = {
  /** `contain` shows the whole picture; `cover` fills the frame and cuts the picture. */
  readonly fit: 'contain' | 'cover';
  /** 1 to 4. */
  readonly zoom: number;
  /** Where the visible part sits in what overflows the frame: −1 left or top, 1 right or bottom. */
  readonly x: number;
  readonly y: number;
};

/** A photo on a photo board. */
export type PhotoPin = {
  readonly imageUrl: string;
  readonly caption?: string | null;
  readonly imageCrop?: ImageCrop | null;
};

/** What stands in one place of a shelf or on a table. */
export type ItemSlot = {
  readonly prop: ShelfPropId;
  readonly label?: string | null;
  readonly color?: string | null;
  /** Only for a `card`. */
  readonly imageUrl?: string | null;
  readonly imageCrop?: ImageCrop | null;
};

/** One piece of furniture. Most optional fields belong to a few types only. */
export type DenItem = {
  readonly type: DenItemType;
  readonly x: number;
  readonly z: number;
  readonly rot: QuarterTurns;
  readonly color?: string | null;
  readonly cushionColor?: string | null;
  readonly potColor?: string | null;
  readonly accentColor?: string | null;
  readonly frameColor?: string | null;
  /** The owner's own picture, in wall art and posters. */
  readonly imageUrl?: string | null;
  readonly imageCrop?: ImageCrop | null;
  readonly pins?: readonly PhotoPin[] | null;
  /** What a wall label says. */
  readonly text?: string | null;
  readonly textColor?: string | null;
  /** Which game, fish or rug pattern it is. */
  readonly variant?: string | null;
  /** The local day on which a fig tree was planted, as `YYYY-MM-DD`. */
  readonly planted?: string | null;
  /** Factor on the light's strength, 0.2 to 3. */
  readonly brightness?: number | null;
  /** Metres above or below the type's usual hanging height. */
  readonly heightOffset?: number | null;
  /** Null is an empty place. */
  readonly slots?: readonly (ItemSlot | null)[] | null;
};

/** A piece of interior wall, or a doorway. Runs along one axis. */
export type DenWall = {
  readonly x1: number;
  readonly z1: number;
  readonly x2: number;
  readonly z2: number;
  readonly door?: boolean | null;
  /** Only on doorways; `open` has no leaf. */
  readonly style?: DoorStyle | null;
  readonly color?: string | null;
  readonly doorColor?: string | null;
};

export type DenWindow = {
  /** Centre along its wall. */
  readonly x: number;
  readonly w: number;
  /** South when absent. */
  readonly wall?: WallName | null;
};

/** The hanging lamp. */
export type DenPendant = {
  readonly x: number;
  readonly z: number;
  readonly hidden?: boolean | null;
  readonly brightness?: number | null;
};

export type DenTvPlacement = { readonly x: number; readonly z: number; readonly rot: QuarterTurns };

export type DenLayout = {
  /** The theme the den was last set from. */
  readonly preset: DenPresetId;
  readonly wall: string;
  readonly floor: string;
  readonly mood: DenMoodId;
  readonly view: DenView;
  /** Absent follows the view. */
  readonly weather?: DenWeather | null;
  /** The owner has had a photo board; until then one hangs by itself as soon as there are photos. */
  readonly photoBoardInitialized?: boolean | null;
  /** Length of a side in metres. */
  readonly size?: number | null;
  /** The order numbers seats, photo boards and what visitors can use. */
  readonly items: readonly DenItem[];
  readonly tvColor?: string | null;
  readonly windowPlantPotColor?: string | null;
  readonly floorStyle?: FloorStyle | null;
  readonly wallStyle?: WallStyle | null;
  readonly ceilingStyle?: CeilingStyle | null;
  readonly ceilingColor?: string | null;
  /** Absent means the two usual windows; an empty list means none. */
  readonly windows?: readonly DenWindow[] | null;
  readonly pendant?: DenPendant | null;
  readonly walls?: readonly DenWall[] | null;
  readonly tv?: DenTvPlacement | null;
};
