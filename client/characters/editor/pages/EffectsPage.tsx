/*
 * Offers an aura, its colour and a footstep trail. The appearance stores the aura and the trail as
 * positions in `AURAS` and `TRAILS`, so reordering those lists would change what saved numbers
 * mean. Position 0 counts as having none: it shows no colour row and starts no preview.
 */
import { AURAS, TRAILS } from '#rules/appearance/extras.ts';
import { AppearanceChoices } from '../choices/AppearanceChoices.tsx';
import { useEditedAppearance, useEditor } from '../editing/editorContext.ts';
import { AURA_COLORS } from './colors.ts';
import { Row, Section, SwatchPicker } from './rows.tsx';

/** The only aura whose colour the user can't change. */
const RAIN_CLOUD = AURAS.indexOf('Rain cloud');

/**
 * Choosing a trail above 0 also makes the preview walk, because a footstep trail belongs to
 * walking. Going back to 0 leaves the current pose alone.
 */
export function EffectsPage() {
  const { showPose } = useEditor();
  const { aura, trail } = useEditedAppearance();
  return (
    <>
      <Section title="Aura">
        <AppearanceChoices label="Aura" choices={AURAS} chosen={aura} changeTo={index => ({ aura: index })} />
        {aura > 0 && aura !== RAIN_CLOUD && (
          <Row name="Aura colour">
            <SwatchPicker label="aura colour" field="auraColor" colors={AURA_COLORS} />
          </Row>
        )}
      </Section>
      <Section title="Footstep trail">
        <AppearanceChoices
          label="Footstep trail"
          choices={TRAILS}
          chosen={trail}
          changeTo={index => ({ trail: index })}
          onChosen={index => index > 0 && showPose('walk')}
        />
      </Section>
      <p className="hint">Everyone in the room sees your aura and trail.</p>
    </>
  );
}
