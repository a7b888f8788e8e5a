import styles from './parts.module.css';

/** Shows how good or bad something is. Undefined means neutral. */
export type Tone = 'ok' | 'warn' | 'bad' | undefined;

/** Returns the class for text in the tone's colour. */
export const getToneClass = (tone: Tone): string | undefined => tone && styles[`${tone}Ink`];
