/*
 * Draws two reference panels: colour samples with three levels of text, and the type sizes from
 * largest to smallest. There is no state. Each sample gets its look from a CSS variable or class,
 * so a change of theme on the page shows here without a new render.
 */
import { Section } from './Section.tsx';

/**
 * Maps the caption under a swatch to the CSS variable that fills it. Captions also serve as React
 * keys, and swatches appear in the order written, so a new colour needs just one entry here. A
 * misspelt variable raises no error: the swatch simply stays transparent.
 */
const COLOURS = {
  App: '--bg-app',
  Rail: '--bg-rail',
  Sidebar: '--bg-sidebar',
  Main: '--bg-main',
  Input: '--bg-input',
  Hover: '--bg-hover',
  Active: '--bg-active',
  Accent: '--accent',
  'Accent ink': '--accent-ink',
  Fine: '--ok',
  Careful: '--warn',
  Danger: '--danger',
  Info: '--info',
};

export const Appearances = () => (
  <>
    <Section title="Colour" wide>
      <div className="kit-swatches">
        {Object.entries(COLOURS).map(([name, variable]) => (
          <span key={name} className="kit-swatch">
            <i style={{ background: `var(${variable})` }} />
            {name}
          </span>
        ))}
      </div>
      <p>
        Text, the words people read. <span className="muted">Muted, the words around them.</span>{' '}
        <span className="dim">Dim, times and counts.</span> <a href="#top">A link to the top.</a>
      </p>
    </Section>
    <Section title="Type">
      <div className="kit-type">
        <span className="heading" style={{ fontSize: 'var(--fs-3xl)', letterSpacing: '-.032em' }}>
          Good evening
        </span>
        <span className="heading" style={{ fontSize: 'var(--fs-2xl)' }}>
          Appearance
        </span>
        <span className="heading" style={{ fontSize: 'var(--fs-xl)' }}>
          Your settings
        </span>
        <span className="heading" style={{ fontSize: 'var(--fs-lg)' }}>
          the-sofa
        </span>
        <span className="heading" style={{ fontSize: 'var(--fs-name)' }}>
          Maya
        </span>
        <span>The lamp stays on, come by whenever.</span>
        <span className="muted" style={{ fontSize: 'var(--fs-ui)' }}>
          Find a conversation
        </span>
        <span className="dim" style={{ fontSize: 'var(--fs-sm)' }}>
          7 around · 11 members
        </span>
      </div>
    </Section>
  </>
);
