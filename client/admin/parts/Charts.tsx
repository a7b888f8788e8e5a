import { joinClasses } from '#ui/joinClasses.ts';
import styles from './parts.module.css';

type BarChartProps = {
  readonly title: string;
  readonly labels: readonly string[];
  readonly values: readonly number[];
  readonly tone?: 'mint' | 'violet' | 'amber';
  /** Shown instead of the sum of the values. */
  readonly total?: string;
  /** Labels at the left and right end of the axis. */
  readonly axis?: readonly [string, string];
  readonly tall?: boolean;
  /** Highlights the highest bar instead of the last one, which is the current period. */
  readonly lightsPeak?: boolean;
};

export function BarChart(props: BarChartProps) {
  const { title, labels, values, tone, total, axis, tall, lightsPeak } = props;
  const top = Math.max(1, ...values);
  const lit = lightsPeak ? values.indexOf(top) : values.length - 1;
  const bars = values.map((value, at) => ({ value, name: labels[at] ?? '' }));
  const label = `${title}: ${bars.map(({ name, value }) => `${name} ${value}`).join(', ')}`;
  return (
    <figure
      className={joinClasses(styles.chart, tone && styles[tone], tall && styles.tall)}
      aria-label={label}
    >
      <figcaption aria-hidden="true">
        <span className="truncate">{title}</span>
        <b>{total ?? values.reduce((sum, value) => sum + value, 0)}</b>
      </figcaption>
      <div className={styles.plot} aria-hidden="true">
        {bars.map(({ value, name }, at) => (
          <i
            key={name}
            className={joinClasses(value === 0 && styles.none, at === lit && styles.now)}
            style={value === 0 ? undefined : { height: `${Math.max(6, (value / top) * 100)}%` }}
            data-tip={`${name}: ${value}`}
          />
        ))}
      </div>
      {axis && (
        <div className={styles.axis} aria-hidden="true">
          <span>{axis[0]}</span>
          <span>{axis[1]}</span>
        </div>
      )}
    </figure>
  );
}

/** A bar whose length is `value` relative to `max`. */
export const Meter = ({ value, max }: { readonly value: number; readonly max: number }) => (
  <span className="progress" aria-hidden="true">
    <i style={{ width: `${Math.max(3, (value / Math.max(1, max)) * 100)}%` }} />
  </span>
);
