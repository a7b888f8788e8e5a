/*
 * Fills the game store by turning each entry of `STORE_GAMES` into a full record, stored under its
 * name in lower case. The painted pictures in `STORE_PICTURES` are only listed here, not read:
 * their file names decide which addresses a game gets and how many screenshots it has.
 */
import { readdirSync } from 'node:fs';
import type { SteamRegion } from '#contract/library/games.ts';
import type { Database } from '../../database.ts';
import { STORE_PICTURES } from '../../library/gamePictures.ts';
import { STORE_GAMES, type StoreGame } from './storeGames.ts';

/**
 * Ids follow the position in `STORE_GAMES`, so a game inserted in the middle changes the ids of
 * all games after it.
 */
const FIRST_APP_ID = 9_900_001;
const DAY_MS = 24 * 3_600_000;
const DRAWN_SCREENSHOTS = 3;

/** Factors that turn German prices into those of each region. They aren't exchange rates. */
const REGIONS: Readonly<Record<SteamRegion, number>> = { de: 1, us: 1.1, gb: 0.85 };

const month = new Intl.DateTimeFormat('en', { month: 'short' });

function releaseDate(daysAgo: number): string {
  const date = new Date(Date.now() - daysAgo * DAY_MS);
  return `${date.getDate()} ${month.format(date)}, ${date.getFullYear()}`;
}

function getPrice(region: SteamRegion, { price, off = 0 }: StoreGame): number {
  // Rounds to a multiple of 50 cents and takes one off. A price of 1999 becomes 2198.9 with the
  // factor 1.1, then 2200, then 2199.
  const full = Math.round(((price ?? 0) * REGIONS[region]) / 50) * 50 - 1;
  // 25 percent off 2199 is 1649.25, which is cut to 1649.
  return Math.floor((full * (100 - off)) / 100);
}

export function fillStore({ games }: Database) {
  const pictures = readdirSync(STORE_PICTURES);
  for (const [index, game] of STORE_GAMES.entries()) {
    const appId = FIRST_APP_ID + index;
    const { name, by, publisher = by, features = 'Single-player', trailer, age, reviews = null } = game;
    const slug = getSlug(name);
    const address = (file: string) => `/steam/apps/${appId}/${file}`;
    // Counts names such as `slug-1.webp`, but not `slug-1-large.webp` or `slug-icon.webp`. A slug
    // has only letters and hyphens, so it needs no escaping in the pattern. Screenshot addresses
    // are numbered from 1 up to this count, so the files must be numbered without gaps. With none,
    // `DRAWN_SCREENSHOTS` applies.
    const taken = pictures.filter(file => new RegExp(`^${slug}-\\d\\.webp$`).test(file)).length;
    games.set(name.toLowerCase(), {
      appId,
      name,
      slug,
      image: address('header.jpg'),
      hero: address(getHeroPicture(slug, pictures)),
      icon: address(pictures.includes(`${slug}-icon.webp`) ? 'icon.jpg' : 'header.jpg'),
      prices:
        game.price === undefined
          ? null
          : { de: getPrice('de', game), us: getPrice('us', game), gb: getPrice('gb', game) },
      discount: game.off ?? 0,
      age,
      reviews,
      metacritic: game.score ?? null,
      shortDescription: game.text,
      genres: game.genres.split(', '),
      features: features.split(', '),
      releaseDate: releaseDate(age),
      developers: [by],
      publishers: [publisher],
      windows: true,
      mac: index % 3 !== 2,
      linux: index % 2 === 0,
      website: game.website ?? '',
      trailers: trailer
        ? [{ name: trailer, thumbnail: address('trailer.jpg'), hls: '/steam/trailers/trailer.m3u8' }]
        : [],
      screenshots: Array.from({ length: taken || DRAWN_SCREENSHOTS }, (_, shot) =>
        address(`${shot + 1}.600x338.jpg`),
      ),
    });
  }
}

/** Returns a painted screenshot if there is one, or else the painted store picture, or else a drawn picture. */
function getHeroPicture(slug: string, pictures: readonly string[]): string {
  if (pictures.includes(`${slug}-1-large.webp`)) return '1.1920x1080.jpg';
  return pictures.includes(`${slug}.webp`) ? 'header.jpg' : 'hero.jpg';
}

/**
 * Each run of other characters becomes one hyphen, digits included, so names that differ only in a
 * number share a slug and its pictures.
 */
const getSlug = (name: string) => name.toLowerCase().replaceAll(/[^a-z]+/g, '-');
