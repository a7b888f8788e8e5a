import type { ServerRole } from '#contract/places/roles.ts';
import styles from './roles.module.css';

/** Returns the name to show for a role. The default role, which every member has, is shown as `@everyone`. */
export const getRoleName = ({ isDefault, name }: Pick<ServerRole, 'isDefault' | 'name'>) =>
  isDefault ? '@everyone' : name;

export const RoleDot = ({ color }: { color: string | null }) => (
  <i className={styles.dot} style={{ '--c': color || 'var(--text-dim)' }} aria-hidden="true" />
);
