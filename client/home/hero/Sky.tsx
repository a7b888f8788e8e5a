import { timeOfDay } from '../greetings.ts';
import styles from './sky.module.css';

const range = (count: number) => Array.from({ length: count }, (_, index) => index);

/** Returns the angle of the sun, or of the moon at night, in degrees: -80 when it rises, 80 when it sets. */
const getAngle = (hour: number) => Math.max(-80, Math.min(80, (hour - 12) * 15));

/** The sky at an hour of the day, in layers for a parallax effect. */
export function Sky({ hour }: { hour: number }) {
  const phase = timeOfDay(hour);
  const isNight = phase === 'night';
  const hasStars = isNight || phase === 'dusk';
  return (
    <div className={styles.sky} aria-hidden="true">
      <div className={styles.far}>
        <span
          className={styles.orb}
          style={{ '--angle': `${getAngle(isNight ? (hour + 12) % 24 : hour)}deg` }}
        />
      </div>
      <div className={styles.middle}>
        {hasStars &&
          range(14).map(star => (
            <i
              key={star}
              className={styles.star}
              style={{ left: `${(star * 7.1 + 3) % 100}%`, top: `${((star * 37) % 60) + 6}%` }}
            />
          ))}
        {range(3).map(cloud => (
          <span key={cloud} className={styles.cloud} />
        ))}
      </div>
      <div className={styles.near}>
        <svg viewBox="0 0 1080 120" preserveAspectRatio="none" role="presentation">
          <path d="M0 74C160 20 300 92 470 62S780 8 1080 66V120H0Z" />
          <path d="M0 98C210 54 380 112 600 88S930 58 1080 96V120H0Z" />
        </svg>
        {isNight &&
          range(6).map(fly => (
            <i
              key={fly}
              className={styles.firefly}
              style={{ left: `${52 + 7 * fly}%`, top: `${55 + ((13 * fly) % 30)}%` }}
            />
          ))}
      </div>
    </div>
  );
}
