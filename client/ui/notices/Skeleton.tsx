/**
 * Draws grey-box style placeholder rows, three bars in each, and announces them once to screen
 * readers as a single "Loading" status.
 */
export function Skeleton({ rows }: { rows: number }) {
  return (
    <div className="skeleton" role="status" aria-label="Loading">
      {Array.from({ length: rows }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike
        <div key={row}>
          <i className="skeleton-bar" />
          <i className="skeleton-bar" />
          <i className="skeleton-bar" />
        </div>
      ))}
    </div>
  );
}
