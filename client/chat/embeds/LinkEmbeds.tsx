/*
 * Turns URLs into embed cards. Each URL is tried as a watch link, then as a YouTube video, and
 * otherwise gets a general preview card, which may end up showing nothing. The first match wins,
 * so the order of the checks decides which card a link gets.
 */
import { Play } from 'lucide-react';
import { useState } from 'react';
import { hasPreviewContent, safeHttpUrl, useLinkPreview } from '#core/messages/linkPreviews.ts';
import { parseEventLink } from '#core/navigation/eventLinks.ts';
import { getScreen } from '#core/navigation/screens.ts';
import { parseWatchLink } from '#core/navigation/watchLinks.ts';
import { type LinkedVideo, parseYoutubeLink } from '#core/text/youTubeLinks.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './embeds.module.css';
import { YouTubeCard } from './YouTubeCard.tsx';

/**
 * The URL is the React key, so a card keeps its state when links around it come or go. The list
 * must not repeat a URL, because React needs distinct keys.
 */
export const LinkEmbeds = ({ urls }: { readonly urls: readonly string[] }) =>
  urls.map(url => <LinkEmbed key={url} url={url} />);

/**
 * A link that makes the parser throw counts as no video. It then falls through to the preview card
 * instead of breaking the render.
 */
function parseVideoLink(link: string): LinkedVideo | null {
  try {
    return parseYoutubeLink(link);
  } catch {
    return null;
  }
}

function LinkEmbed({ url }: { readonly url: string }) {
  const WatchLinkCard = getScreen('watchLinkCard');
  const target = parseWatchLink(url);
  if (target) return <WatchLinkCard target={target} />;
  const video = parseVideoLink(url);
  return video ? <YouTubeCard url={url} {...video} /> : <LinkPreviewCard url={url} />;
}

function LinkPreviewCard({ url }: { readonly url: string }) {
  // Undefined means that the preview is still awaited, which is not the same as a preview without
  // content.
  const preview = useLinkPreview(url);
  // Set when the image fails to load. The card then drops the picture together with its play icon
  // and the `pictured` class, and keeps the text.
  const [hasNoPicture, setHasNoPicture] = useState(false);
  // Most pages have a preview, so reserve space for it, because the content above must not move. Links to the app's own
  // events hardly ever have one.
  if (preview === undefined) return parseEventLink(url) ? null : <div className={styles.awaited} />;
  // Gives up the reserved space, since there is nothing to put in it.
  if (!hasPreviewContent(preview)) return null;
  const { siteName, title, authorName, description, kind } = preview;
  const isVideo = kind === 'video';
  const image = hasNoPicture ? undefined : safeHttpUrl(preview.image);
  return (
    <a
      className={joinClasses('card', styles.link, image && styles.pictured)}
      href={safeHttpUrl(preview.url) ?? url}
      target="_blank"
      rel="noopener noreferrer"
    >
      <span className={styles.about}>
        {siteName && <small className="truncate">{siteName}</small>}
        {title && <b className="truncate">{title}</b>}
        {authorName && <small className="truncate">{authorName}</small>}
        {description && !isVideo && <span>{description}</span>}
      </span>
      {image && (
        <span className={styles.still}>
          <img
            src={image}
            alt=""
            loading="lazy"
            referrerPolicy="no-referrer"
            onError={() => setHasNoPicture(true)}
          />
          {isVideo && <Play className={styles.play} />}
        </span>
      )}
    </a>
  );
}
