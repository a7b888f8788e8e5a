import { type ComponentProps, useId } from 'react';

type LogoMarkProps = ComponentProps<'svg'> & {
  size?: number;
};

/** Hidden from screen readers by default, because the name is usually beside it. */
function LogoMark({ size = 24, ...rest }: LogoMarkProps) {
  // Each copy has its own gradient, because an SVG gradient defined in a hidden copy would not be painted.
  const gradient = useId();
  return (
    <svg width={size} height={size} viewBox="0 0 48 48" aria-hidden="true" {...rest}>
      <defs>
        <linearGradient id={gradient} x1="8" y1="4" x2="38" y2="46" gradientUnits="userSpaceOnUse">
          <stop stopColor="#ffc98a" />
          <stop offset=".55" stopColor="#ff8552" />
          <stop offset="1" stopColor="#e2557a" />
        </linearGradient>
      </defs>
      <path
        fill={`url(#${gradient})`}
        fillRule="evenodd"
        d="M24 3C12.4 3 3 12.2 3 23.6S12.4 44.2 24 44.2c3.3 0 6.4-.7 9.2-2.1l8.3 2.7c1.5.5 2.9-.9 2.4-2.4l-2.5-8c2.3-3.1 3.6-6.8 3.6-10.8C45 12.2 35.6 3 24 3Zm0 9.4c-6.4 0-11.5 5-11.5 11.2S17.6 34.8 24 34.8s11.5-5 11.5-11.2S30.4 12.4 24 12.4Z"
      />
      <circle cx="24" cy="23.6" r="5" fill="#ffd9a8" />
    </svg>
  );
}

/** The logo without the name. Inline SVG, so that it is visible from the first frame. */
export function Logo({ size = 48 }: { size?: number }) {
  return (
    <LogoMark
      size={size}
      className="quorvel-logo-img"
      role="img"
      aria-hidden={undefined}
      aria-label="Quorvel"
    />
  );
}

export function Brand() {
  return (
    <span className="brand">
      <LogoMark size={20} />
      Quorvel
    </span>
  );
}
