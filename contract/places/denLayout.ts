/**
 * The data of a den, which is a user's own room to decorate. Positions are in metres on the floor plan. The origin is in
 * the middle of the room, +x is east, and +z is south. `rot` counts quarter turns: 0 faces south, 1 east, 2 north, 3 west.
 * Colours are `#rrggbb`. Optional fields that are null count as missing, and have their default.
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

export type ImageCrop = {
  /** `contain` shows the whole picture. `cover` fills the frame and cuts the picture off. */
  readonly fit: 'contain' | 'cover';
  /** 1 to 4. */
  readonly zoom: number;
  /** Which part is visible if the picture is larger than its frame. −1 is left or top, 1 is right or bottom. */
  readonly x: number;
  readonly y: number;
};

/** A photo on a photo board. */
export type PhotoPin = {
  readonly imageUrl: string;
  readonly caption?: string | null;
  readonly imageCrop?: ImageCrop | null;
};

/** A small object in one slot of a shelf or table. */
export type ItemSlot = {
  readonly prop: ShelfPropId;
  readonly label?: string | null;
  readonly color?: string | null;
  /** Only for a `card`. */
  readonly imageUrl?: string | null;
  readonly imageCrop?: ImageCrop | null;
};

/** One piece of furniture. Most optional fields only apply to a few types. */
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
  /** The owner's own picture, for wall art and posters. */
  readonly imageUrl?: string | null;
  readonly imageCrop?: ImageCrop | null;
  readonly pins?: readonly PhotoPin[] | null;
  /** The text of a wall label. */
  readonly text?: string | null;
  readonly textColor?: string | null;
  /** The type of game, fish or rug pattern. */
  readonly variant?: string | null;
  /** The day when a fig tree was planted, in the owner's time zone, as `YYYY-MM-DD`. */
  readonly planted?: string | null;
  /** Factor for the strength of the light, from 0.2 to 3. */
  readonly brightness?: number | null;
  /** Height above or below the usual height of this type, in metres. */
  readonly heightOffset?: number | null;
  /** Null for an empty slot. */
  readonly slots?: readonly (ItemSlot | null)[] | null;
};

/** An interior wall or a doorway, parallel to the x or z axis. */
export type DenWall = {
  readonly x1: number;
  readonly z1: number;
  readonly x2: number;
  readonly z2: number;
  readonly door?: boolean | null;
  /** Only for doorways. `open` has no door in it. */
  readonly style?: DoorStyle | null;
  readonly color?: string | null;
  readonly doorColor?: string | null;
};

export type DenWindow = {
  /** Position of the window's centre along the wall. */
  readonly x: number;
  readonly w: number;
  /** South if missing. */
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
  /** The theme that was last applied to the den. */
  readonly preset: DenPresetId;
  readonly wall: string;
  readonly floor: string;
  readonly mood: DenMoodId;
  readonly view: DenView;
  /** If missing, the weather depends on the view. */
  readonly weather?: DenWeather | null;
  /** True once the owner has had a photo board. Until then, one appears on its own as soon as there are photos. */
  readonly photoBoardInitialized?: boolean | null;
  /** Length of a side in metres. */
  readonly size?: number | null;
  /** The order determines the numbers of seats, photo boards and things that visitors can use. */
  readonly items: readonly DenItem[];
  readonly tvColor?: string | null;
  readonly windowPlantPotColor?: string | null;
  readonly floorStyle?: FloorStyle | null;
  readonly wallStyle?: WallStyle | null;
  readonly ceilingStyle?: CeilingStyle | null;
  readonly ceilingColor?: string | null;
  /** If missing, the den has the two usual windows. An empty list means none. */
  readonly windows?: readonly DenWindow[] | null;
  readonly pendant?: DenPendant | null;
  readonly walls?: readonly DenWall[] | null;
  readonly tv?: DenTvPlacement | null;
};
