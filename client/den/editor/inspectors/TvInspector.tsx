/*
 * Lets the user choose the border colour of the den's TV or go back to the default. The colour is
 * read from the edited den and written back as a single field, with null standing for the default.
 */
import { RotateCcw } from 'lucide-react';
import { DEFAULT_TV_COLOR } from '#rules/den/room/tv.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import { Group } from '../rows/rows.tsx';
import { Sheet, SWATCHES } from './parts.tsx';

export function TvInspector() {
  const { changeFields } = useDenEditor();
  // With no colour stored, the swatches show DEFAULT_TV_COLOR as the value and the Default button
  // is disabled, since there is nothing to reset.
  const { tvColor } = useEditedDen();
  return (
    <Sheet label="TV" emoji="📺" title="TV">
      <Group label="TV border colour">
        <Swatches
          label="TV border"
          colors={SWATCHES.decor}
          value={tvColor ?? DEFAULT_TV_COLOR}
          onChange={color => changeFields({ tvColor: color })}
          custom="Custom TV border colour"
          customTip="Custom colour"
        />
      </Group>
      <Button disabled={!tvColor} onClick={() => changeFields({ tvColor: null })}>
        <RotateCcw className="icon-small" />
        Default
      </Button>
      <p className="hint">Drag the TV on the plan to move it to another wall · Esc deselects</p>
    </Sheet>
  );
}
