/*
 * Adds the demo content that goes beyond conversations: events, ideas, link previews and stickers.
 * `fillPlans` runs the four steps and hands each the same `pictureUrl` function, which turns a
 * picture's file name into its address. The accounts and The Back Porch must exist beforehand,
 * because the stickers are looked up by server and creator.
 */
import { randomUUID } from 'node:crypto';
import type { LinkPreview } from '#contract/chat/media.ts';
import type { Database } from '../database.ts';
import { getAccountByName } from '../people/directory.ts';
import { fillEvents } from './events.ts';
import { addIdeas } from './ideas.ts';
import { getServerByName } from './servers.ts';

/** Previews of the videos that `web/tvPlayer.js` can show without YouTube. */
const VIDEOS = {
  qLr0Porch42: { title: 'How to hang a shelf that is only slightly crooked', picture: 'lamp.webp' },
  PorchEnds01: { title: 'The Small Hours, a very short trailer', picture: 'event-film.webp' },
  PorchFails1: { title: 'A film that nobody may see', picture: 'album-night.webp' },
  PorchBlocks: { title: 'Two hours of rain on a tin roof', picture: 'lake.webp' },
};

/**
 * Writes straight into the database's map of previews, so no page is fetched for these links.
 */
function addLinkPreviews({ linkPreviews }: Database, pictureUrl: (file: string) => string) {
  const videos = Object.entries(VIDEOS).map(([id, { title, picture }]) => ({
    url: `https://www.youtube.com/watch?v=${id}`,
    siteName: 'YouTube',
    title,
    image: pictureUrl(picture),
  }));
  // The last page is a video from `VIDEOS` with a start time added. Its address differs, so it
  // needs its own entry and does not replace the plain one.
  const pages: readonly LinkPreview[] = [
    {
      url: 'https://slow-sunday-kitchen.example/smoky-tomato-soup',
      siteName: 'Slow Sunday Kitchen',
      title: 'Smoky tomato soup for eight',
      description: 'One pot, forty minutes, better on the second bowl.',
      image: pictureUrl('soup.webp'),
    },
    {
      url: 'https://the-ferry.example/winter',
      siteName: 'The Ferry',
      title: 'Winter timetable',
      description: 'The last boat leaves at ten past nine, and it does not wait.',
    },
    {
      url: 'https://www.youtube.com/watch?v=qLr0Porch42&t=1m30s',
      siteName: 'YouTube',
      title: 'How to hang a shelf that is only slightly crooked',
      authorName: 'Two Left Thumbs',
      kind: 'video',
    },
  ];
  // The full address is the key. If two entries had the same one, the video would win, because the
  // videos come last.
  for (const page of [...pages, ...videos]) linkPreviews.set(page.url ?? '', page);
}

/**
 * Maps each sticker's name to the `userName` of its creator. The name is also part of the file
 * name: `melon-hat` needs a picture called `sticker-melon-hat.webp`.
 */
const STICKERS = {
  'melon-hat': 'sam',
  'good-evening': 'ada',
  gerald: 'jonas',
  'cork-knight': 'sam',
  'the-lamp': 'maya',
  'both-soup': 'kofi',
  'second-anchor': 'ada',
  'blanket-now': 'noor',
  'one-round': 'sam',
};

function addStickers(database: Database, pictureUrl: (file: string) => string) {
  const { stickers } = getServerByName(database, 'The Back Porch');
  for (const [name, by] of Object.entries(STICKERS)) {
    // The id is both the key and a field of the sticker, so the two have to match.
    const id = randomUUID();
    const url = pictureUrl(`sticker-${name}.webp`);
    stickers.set(id, { id, name, url, type: 'image/webp', createdById: getAccountByName(database, by).id });
  }
}

export function fillPlans(database: Database, pictureUrl: (file: string) => string) {
  fillEvents(database, pictureUrl);
  addIdeas(database, pictureUrl);
  addLinkPreviews(database, pictureUrl);
  addStickers(database, pictureUrl);
}
