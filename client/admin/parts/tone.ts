import styles from './parts.module.css';

/** How good or bad something is. Undefined means neither. */
export type Tone = 'ok' | 'warn' | 'bad' | undefined;

/** Returns the class for text in the tone's colour. */
export const getToneClass = (tone: Tone): string | undefined => tone && styles[`${tone}Ink`];
