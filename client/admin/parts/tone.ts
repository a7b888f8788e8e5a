import styles from './parts.module.css';

/** How good or bad something is; neither without one. */
export type Tone = 'ok' | 'warn' | 'bad' | undefined;

/** Writes in the tone's colour. */
export const inkOf = (tone: Tone): string | undefined => tone && styles[`${tone}Ink`];
