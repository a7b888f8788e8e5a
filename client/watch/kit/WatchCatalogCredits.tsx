/*
 * Renders a folded section with the TMDB logo, a link and the attribution notice. The native
 * details element opens and closes it, so no state is needed, and the logo is loaded lazily.
 */
import { ChevronRight } from 'lucide-react';
import styles from './kit.module.css';

const LOGO =
  'https://www.themoviedb.org/assets/2/v4/logos/v2/blue_short-8e7b30f73a4020692ccca9c88bafe5dcb6f8a62a4c6bc55cd9ba82bb2cd95f6c.svg';

export const WatchCatalogCredits = () => (
  <details className={styles.credits}>
    <summary>
      <ChevronRight className="icon-small" />
      Catalog credits
    </summary>
    <a href="https://www.themoviedb.org/" target="_blank" rel="noopener noreferrer">
      <img src={LOGO} alt="TMDB" loading="lazy" />
    </a>
    <p>This product uses the TMDB API but is not endorsed or certified by TMDB.</p>
  </details>
);
