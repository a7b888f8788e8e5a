/**
 * Draws a progress bar whose filled width and announced value come from the same rounded
 * percentage: 0.456 gives 46 for both.
 */
type ProgressProps = {
  label: string;
  /** Progress from 0 to 1. */
  done: number;
};

export function Progress({ label, done }: ProgressProps) {
  const percent = Math.round(done * 100);
  return (
    <div
      className="progress"
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
    >
      <i style={{ width: `${percent}%` }} />
    </div>
  );
}
