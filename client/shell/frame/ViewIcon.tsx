import { House, Volume2 } from 'lucide-react';

/** The sign of a kind of view, beside its title. A server has none. */
export function ViewIcon({ kind }: { kind: string }) {
  switch (kind) {
    case 'voice':
      return <Volume2 className="s" aria-hidden="true" />;
    case 'home':
      return <House className="s" aria-hidden="true" />;
    case 'text':
      return <span aria-hidden="true">#</span>;
    default:
      return null;
  }
}
