import type { CharacterAppearance } from '#contract/people/character.ts';
import { ignoreFailure } from '#core/async.ts';
import { createRecentCache } from '#core/records/recentCache.ts';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import type { CharacterPreview } from '../../preview/characterPreview.ts';

/** Maximum time that a picture waits for an idle moment of the page. */
const MAX_WAIT_MS = 300;

/**
 * URLs of finished pictures, for as long as the page is open: most are needed again when their cards are next shown. This
 * many take about fifteen megabytes.
 */
const THUMBNAIL_CACHE = createRecentCache<string>(500);

/** A picture to draw for a card. Equal keys mean equal pictures. */
export type PictureJob = {
  readonly key: string;
  readonly draw: (stage: CharacterPreview) => Promise<string>;
};

/** Fields that no card shows. Changing them needs no new pictures. */
const HIDDEN_FIELDS = [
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
const HIDDEN_ON_PORTRAITS = [...HIDDEN_FIELDS, 'heldItem', 'heldColor'] as const;

export function getAppearancePicture(appearance: CharacterAppearance, isPortrait: boolean): PictureJob {
  const unseen = isPortrait ? HIDDEN_ON_PORTRAITS : HIDDEN_FIELDS;
  const plain = Object.fromEntries(unseen.map(field => [field, DEFAULT_APPEARANCE[field]]));
  const seen = { ...appearance, ...plain };
  return {
    key: `${isPortrait}|${JSON.stringify(seen)}`,
    draw: stage => stage.thumbnail(seen, isPortrait),
  };
}

export const getPetPicture = (index: number, color: string): PictureJob => ({
  key: `pet|${index}|${color}`,
  draw: stage => stage.petThumbnail(index, color),
});

export const getFinishedPicture = ({ key }: PictureJob): string | undefined => THUMBNAIL_CACHE.get(key);

const waitForIdle = () =>
  new Promise<unknown>(resolve => {
    // Safari doesn't have `requestIdleCallback`.
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: MAX_WAIT_MS });
    else setTimeout(resolve, 20);
  });

/** Draws pictures one by one while the page is idle, and only those that a card is still waiting for. */
export function createPictureQueue(stage: CharacterPreview) {
  const wanted = new Map<
    string,
    { readonly picture: PictureJob; readonly waiting: Set<(url: string) => void> }
  >();
  let isDrawing = false;

  async function draw({ key, draw }: PictureJob): Promise<void> {
    const url = await draw(stage);
    THUMBNAIL_CACHE.set(key, url);
    for (const show of wanted.get(key)?.waiting ?? []) show(url);
  }

  async function drawAll(): Promise<void> {
    if (isDrawing) return;
    isDrawing = true;
    while (wanted.size > 0) {
      await waitForIdle();
      const [next] = wanted.values();
      if (!next) break;
      await ignoreFailure(draw(next.picture), 'the card asks again when it is next shown');
      wanted.delete(next.picture.key);
    }
    isDrawing = false;
  }

  return {
    /** Requests a picture. Calls `show` once with its URL. Returns a function that cancels the request. */
    request(picture: PictureJob, show: (url: string) => void): () => void {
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
