import type { OwnProfileExtras } from '#contract/people/profiles.ts';
import { nowLineText } from '#core/people/nowText.ts';

type NowLineProps = {
  extras: Pick<OwnProfileExtras, 'nowType' | 'nowText'> | null;
};

/** A person's own text about what they are doing now. Renders nothing if there is none. */
export function NowLine({ extras }: NowLineProps) {
  const text = extras && nowLineText(extras.nowType, extras.nowText);
  return text && <p>{text}</p>;
}
