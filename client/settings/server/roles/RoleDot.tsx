import type { ServerRole } from '#contract/places/roles.ts';
import styles from './roles.module.css';

/** What a role is called: the one that every member has bears no name of its own. */
export const roleName = ({ isDefault, name }: Pick<ServerRole, 'isDefault' | 'name'>) =>
  isDefault ? '@everyone' : name;

export const RoleDot = ({ color }: { color: string | null }) => (
  <i className={styles.dot} style={{ '--c': color || 'var(--text-dim)' }} aria-hidden="true" />
);
