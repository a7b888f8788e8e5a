import { Lightbulb } from 'lucide-react';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { useSuggestions } from '#core/suggestions/suggestions.ts';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { Count } from '#ui/marks/Count.tsx';
import { Pill } from './Pill.tsx';

/** Opens the suggestions. A right-click or long press opens the settings for their notifications. */
export function SuggestionsPill() {
  const unseen = useSuggestions(state => state.unseen);
  const isTouched = useMediaQuery('(pointer: coarse)');
  // Opens the menu beside the finger, and above the edge of the window.
  const menu = useMenuAt(({ x, y }) => openDialog('suggestionAlerts', { x: x + 8, y: y - 120 }));
  return (
    <Pill
      {...menu}
      label={unseen > 0 ? `Suggestions and roadmap, ${unseen} new` : 'Suggestions and roadmap'}
      data-tip={`Suggestions & roadmap (${isTouched ? 'long-press' : 'right-click'} for alerts)`}
      onClick={() => {
        useNavigation.getState().closeDrawers();
        openDialog('suggestions');
      }}
    >
      <Lightbulb className="icon-large" />
      <Count n={unseen} />
    </Pill>
  );
}
