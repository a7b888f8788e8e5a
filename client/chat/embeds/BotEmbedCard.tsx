/*
 * Draws an embed as a card with an optional author, title, description, fields, tags, picture and
 * footer. The embed's three URLs pass through safeHttpUrl first, and the markup uses those results
 * instead of the raw values. A part whose data is missing is left out, and the accent colour
 * reaches the stylesheet through the `--role` property.
 */
import { ArrowUpRight } from 'lucide-react';
import type { ComponentProps } from 'react';
import type { MessageEmbed } from '#contract/chat/messages.ts';
import { safeHttpUrl } from '#core/messages/linkPreviews.ts';
import { isColor } from '#rules/isColor.ts';
import styles from './embeds.module.css';

const DEFAULT_COLOR = '#f2a900';

/**
 * Falls back to the default for whatever isColor rejects, so the caller gets a string even when
 * the embed names no colour.
 */
export const getEmbedColor = (color: string | undefined): string => (isColor(color) ? color : DEFAULT_COLOR);

/** Makes text between double asterisks bold. */
const renderBold = (text: string) =>
  text
    .split(/\*\*([^*]+)\*\*/)
    // Every second part was between asterisks.
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts never change their order
    .map((part, index) => (index % 2 ? <b key={index}>{part}</b> : part));

/**
 * The intersection makes the `href` key mandatory although its value may be undefined. Leaving it
 * out is a type error instead of a link that silently turns into a span.
 */
type OptionalLinkProps = ComponentProps<'a'> & {
  href: string | undefined;
};

/** A link, or plain content if there is no URL. */
const OptionalLink = ({ href, ...rest }: OptionalLinkProps) =>
  href ? (
    <a {...rest} href={href} target="_blank" rel="noopener noreferrer" />
  ) : (
    <span className={rest.className}>{rest.children}</span>
  );

export function BotEmbedCard({ embed }: { readonly embed: MessageEmbed }) {
  // These defaults replace undefined but not null. They let the length checks and maps below run
  // without further tests.
  const { authorName, title, description, fields = [], tags = [], ctaText, footerText } = embed;
  // Without this URL the title becomes plain text, while the picture links to its own image
  // instead. The button has no such fallback: without `ctaUrl` it is absent, even if there is a
  // `ctaText`.
  const url = safeHttpUrl(embed.url);
  const imageUrl = safeHttpUrl(embed.imageUrl);
  const ctaUrl = safeHttpUrl(embed.ctaUrl);
  return (
    <section className={`card ${styles.bot}`} style={{ '--role': getEmbedColor(embed.color) }}>
      <div className={styles.body}>
        {authorName && <small className={styles.by}>{authorName}</small>}
        {title && (
          <OptionalLink href={url} className={`ink ${styles.title}`}>
            {title}
          </OptionalLink>
        )}
        {description && <p>{description}</p>}
        {fields.length > 0 && (
          <dl>
            {fields.map(({ name, value, inline }) => (
              <div key={name} data-inline={inline || undefined}>
                <dt>{name}</dt>
                <dd>{renderBold(value)}</dd>
              </div>
            ))}
          </dl>
        )}
        {tags.length > 0 && (
          <div className={styles.tags}>
            {tags.map(tag => (
              <span key={tag} className="tag ink">
                {tag}
              </span>
            ))}
          </div>
        )}
      </div>
      {imageUrl && (
        <OptionalLink href={url ?? imageUrl} className={styles.picture}>
          <img src={imageUrl} alt="" loading="lazy" referrerPolicy="no-referrer" />
        </OptionalLink>
      )}
      {(ctaUrl || footerText) && (
        <footer>
          {ctaUrl && (
            <OptionalLink href={ctaUrl} className="button small ink">
              {ctaText || 'Open'} <ArrowUpRight className="icon-tiny" aria-hidden="true" />
            </OptionalLink>
          )}
          {footerText && <small>{footerText}</small>}
        </footer>
      )}
    </section>
  );
}
