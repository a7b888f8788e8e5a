/*
 * Shows the notes of the current release as a dialog: an introduction with the navigation guide,
 * then the features, then the fixes. The texts about the release come from one constant, which is
 * split at render, so that features for one platform get a section of their own. Refs connect the
 * jump buttons in the introduction with the sections further down. The dialog holds no state of
 * its own: both closing buttons and the layer hook call `onClose`, and the caller decides what
 * happens then.
 */
import { ArrowRight, X } from 'lucide-react';
import { type ReactNode, type RefObject, useRef } from 'react';
import { formatDateString, longDate, padTwoDigits } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Logo } from '#ui/Logo.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { NavigationMap } from './NavigationMap.tsx';
import { RELEASE_NOTES, type ReleaseFeature } from './releaseNotes.ts';
import styles from './whatsNew.module.css';

/**
 * The order here is the order on screen. `as const` keeps the platform names as literal types, so
 * that the compiler can check the comparison with a feature's `platform`.
 */
const PLATFORM_SECTIONS = [
  { platform: 'windows', title: 'On Windows' },
  { platform: 'android', title: 'On Android' },
] as const;

/**
 * Reads the ref at the time of the click, not at render, so it gets the element that is mounted
 * then. Without an element, nothing happens.
 */
function jumpTo({ current }: RefObject<HTMLElement | null>) {
  current?.scrollIntoView({ block: 'start' });
  // Moves the focus too, so that the keyboard and screen readers continue from the section. The
  // section can take it because of its `tabIndex` of -1. `preventScroll` leaves the position to
  // the line above.
  current?.focus({ preventScroll: true });
}

export default function WhatsNew({ onClose }: { onClose(): void }) {
  const panel = useRef<HTMLDivElement>(null);
  const featuresSection = useRef<HTMLElement>(null);
  const fixesSection = useRef<HTMLElement>(null);
  useLayer(panel, { onClose, focusFirst: 'button' });
  const { version, date, name, summary, features, fixes } = RELEASE_NOTES;
  // Features without a platform. The others are left to the platform sections below, so no feature
  // is listed twice.
  const general = features.filter(({ platform }) => !platform);
  return (
    <Overlay>
      <div
        ref={panel}
        className={`wn-overlay ${styles.page}`}
        role="dialog"
        aria-modal="true"
        aria-label="What's new in Quorvel"
        tabIndex={-1}
      >
        <div className="backdrop" aria-hidden="true" />
        <div className={`sheet main ${styles.sheet}`}>
          <header className={styles.top}>
            <Logo size={28} />
            <div className="grow">
              <b className="heading">What's new</b>
              <small>Your update guide</small>
            </div>
            <IconButton label="Close" aria-label="Close What's New" onClick={onClose}>
              <X />
            </IconButton>
          </header>
          <section
            className={`scroll ${styles.content}`}
            aria-label="Latest release details"
            // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
            tabIndex={0}
          >
            <div className={styles.intro}>
              <div>
                <p className="dim">
                  v{version} · <time dateTime={date}>{formatDateString(date, longDate.format)}</time>
                </p>
                <p className={styles.eyebrow}>Familiar people. A fresh start.</p>
                <h1 className="heading">{name}</h1>
                <p className="muted">{summary}</p>
                <div className={styles.jumps}>
                  <Button kind="warm" onClick={() => jumpTo(featuresSection)}>
                    Show me what's changed <span aria-hidden="true">↓</span>
                  </Button>
                  {fixes.length > 0 && (
                    <Button kind="quiet" onClick={() => jumpTo(fixesSection)}>
                      Fixes & polish
                    </Button>
                  )}
                </div>
              </div>
              <NavigationMap />
            </div>
            {general.length > 0 && (
              <section ref={featuresSection} tabIndex={-1} aria-label="What's changed for you">
                <Head eyebrow="The quick guide" title="What's changed for you">
                  What it does. Where to try it.
                </Head>
                <Features features={general} />
              </section>
            )}
            {PLATFORM_SECTIONS.map(({ platform, title }) => {
              // Without a match, the expression below gives `false`, which React renders as
              // nothing. This is so for both platforms as long as no feature in the notes names
              // one.
              const own = features.filter(feature => feature.platform === platform);
              return (
                own.length > 0 && (
                  <section key={platform} aria-label={title}>
                    <Head title={title} />
                    <Features features={own} />
                  </section>
                )
              );
            })}
            {fixes.length > 0 && (
              <section ref={fixesSection} tabIndex={-1} aria-label="Fixes & polish">
                <Head eyebrow="Small things, sorted" title="Fixes & polish" />
                <ul className={styles.fixes}>
                  {fixes.map(fix => (
                    <li key={fix}>
                      <span aria-hidden="true">✓</span>
                      {fix}
                    </li>
                  ))}
                </ul>
              </section>
            )}
          </section>
          <footer className={styles.foot}>
            <p className="grow muted">Need another look? Open the bell in the left rail.</p>
            <Button kind="primary" onClick={onClose}>
              Got it <ArrowRight className="icon-small" />
            </Button>
          </footer>
        </div>
      </div>
    </Overlay>
  );
}

/**
 * The small line above the title and the text beside it are both optional: the platform sections
 * pass only a title, and the fixes pass no children.
 */
const Head = ({ eyebrow, title, children }: { eyebrow?: string; title: string; children?: ReactNode }) => (
  <header className={styles.head}>
    <div className="grow">
      {eyebrow && <p className={styles.eyebrow}>{eyebrow}</p>}
      <h2 className="heading">{title}</h2>
    </div>
    {children && <p className="dim">{children}</p>}
  </header>
);

/**
 * The title is the key, so it must be unique within a list. Numbers follow the position and start
 * again in each list: the first feature has index 0 and gets number 1.
 */
const Features = ({ features }: { features: readonly ReleaseFeature[] }) => (
  <div className={styles.features}>
    {features.map((feature, index) => (
      <FeatureCard key={feature.title} feature={feature} number={index + 1} />
    ))}
  </div>
);

/**
 * `tag` and `where` are required strings in the type, so these checks leave out only empty ones.
 * An empty `where` also removes its caption, which would otherwise stand alone.
 */
const FeatureCard = ({ feature, number }: { feature: ReleaseFeature; number: number }) => (
  <article className="card">
    <div className={styles.number}>
      <span>{padTwoDigits(number)}</span>
      {feature.tag && <Tag>{feature.tag}</Tag>}
    </div>
    <h3 className="heading">{feature.title}</h3>
    <p className="muted">{feature.description}</p>
    {feature.where && (
      <div className={styles.where}>
        <small>Where to find it</small>
        <b>{feature.where}</b>
      </div>
    )}
  </article>
);
