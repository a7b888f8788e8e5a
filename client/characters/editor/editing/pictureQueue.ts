import type { CharacterAppearance } from '#contract/people/character.ts';
import { ignoreFailure } from '#core/async.ts';
import { createRecentCache } from '#core/records/recentCache.ts';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import type { CharacterPreview } from '../../preview/characterPreview.ts';

/** A busy page draws one at least this often. */
const LATEST_MS = 300;

/**
 * The addresses of finished pictures, for the page's life: most are wanted again with the next look at their cards. These
 * many take about fifteen megabytes.
 */
const THUMBNAIL_CACHE = createRecentCache<string>(500);

/** Something to be drawn for a card. Equal keys are equal pictures. */
export type Picture = {
  readonly key: string;
  readonly draw: (stage: CharacterPreview) => Promise<string>;
};

/** What no card shows: a change to it asks for no new pictures. */
const UNSEEN = [
  'aura',
  'auraColor',
  'trail',
  'pet',
  'petColor',
  'petName',
  'tagStyle',
  'tagColor',
  'tagEmoji',
  'title',
  'walkStyle',
  'sitStyle',
  'signature',
] as const;
const UNSEEN_ON_PORTRAITS = [...UNSEEN, 'heldItem', 'heldColor'] as const;

export function pictureOfLook(look: CharacterAppearance, isPortrait: boolean): Picture {
  const unseen = isPortrait ? UNSEEN_ON_PORTRAITS : UNSEEN;
  const plain = Object.fromEntries(unseen.map(field => [field, DEFAULT_APPEARANCE[field]]));
  const seen = { ...look, ...plain };
  return {
    key: `${isPortrait}|${JSON.stringify(seen)}`,
    draw: stage => stage.thumbnail(seen, isPortrait),
  };
}

export const pictureOfPet = (index: number, color: string): Picture => ({
  key: `pet|${index}|${color}`,
  draw: stage => stage.petThumbnail(index, color),
});

export const finishedPicture = ({ key }: Picture): string | undefined => THUMBNAIL_CACHE.get(key);

/** Until the page has nothing better to do. */
const idle = () =>
  new Promise<unknown>(resolve => {
    // Safari has none.
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: LATEST_MS });
    else setTimeout(resolve, 20);
  });

/** Has a stage draw pictures one by one, between all that the user does, and only those that somebody still waits for. */
export function createPictureQueue(stage: CharacterPreview) {
  const wanted = new Map<
    string,
    { readonly picture: Picture; readonly waiting: Set<(url: string) => void> }
  >();
  let isDrawing = false;

  async function draw({ key, draw }: Picture): Promise<void> {
    const url = await draw(stage);
    THUMBNAIL_CACHE.set(key, url);
    for (const show of wanted.get(key)?.waiting ?? []) show(url);
  }

  async function drawAll(): Promise<void> {
    if (isDrawing) return;
    isDrawing = true;
    while (wanted.size > 0) {
      await idle();
      const [next] = wanted.values();
      if (!next) break;
      await ignoreFailure(draw(next.picture), 'the card asks again when it is next shown');
      wanted.delete(next.picture.key);
    }
    isDrawing = false;
  }

  return {
    /** Calls `show` once with the picture's address; gives the way to want it no more. */
    want(picture: Picture, show: (url: string) => void): () => void {
      const { key } = picture;
      const request = wanted.get(key) ?? { picture, waiting: new Set() };
      request.waiting.add(show);
      wanted.set(key, request);
      void drawAll();
      return () => {
        const { waiting } = wanted.get(key) ?? {};
        waiting?.delete(show);
        if (waiting?.size === 0) wanted.delete(key);
      };
    },
  };
}

export type PictureQueue = ReturnType<typeof createPictureQueue>;
