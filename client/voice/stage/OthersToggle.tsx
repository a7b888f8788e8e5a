/*
 * Button that shows or hides the other participants. The parent owns that state and changes it in
 * `onToggle`; `count` is only displayed while they are hidden.
 */
import { formatCount } from '#core/text/format.ts';
import { GlassButton } from '#ui/glass/Glass.tsx';

type OthersToggleProps = {
  count: number;
  isHidden: boolean;
  onToggle(): void;
  className?: string;
};

export const OthersToggle = ({ count, isHidden, onToggle, className }: OthersToggleProps) => (
  <GlassButton
    className={className}
    data-tip={isHidden ? 'Show other participants' : 'Hide other participants'}
    aria-expanded={!isHidden}
    onClick={onToggle}
  >
    {isHidden ? `Show ${formatCount(count, 'other')}` : 'Hide'}
  </GlassButton>
);
