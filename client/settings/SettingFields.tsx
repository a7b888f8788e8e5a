/*
 * Binds a switch and a segmented choice to the settings store by field name. Each control
 * subscribes to the value of its field, and writes a new choice back through the store's `update`
 * as an object with just that field. The types decide which fields a control accepts.
 */
import type { ComponentProps, ReactNode } from 'react';
import { useSettings } from '#core/settings/settings.ts';
import type { SettingsRecord } from '#core/settings/settingsRecord.ts';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { SettingRow, SwitchRow } from '#ui/rows/SettingRow.tsx';

/** Names of the settings whose values have this type. */
type FieldOf<Kind> = {
  /**
   * Fields of another type become `never`, which disappears from the union that the lookup below
   * forms.
   */
  [Field in keyof SettingsRecord]: SettingsRecord[Field] extends Kind ? Field : never;
}[keyof SettingsRecord];

type SettingSwitchProps = Omit<ComponentProps<typeof SwitchRow>, 'on' | 'onChange'> & {
  field: FieldOf<boolean>;
};

export function SettingSwitch({ field, ...texts }: SettingSwitchProps) {
  const on = useSettings(state => state[field]);
  const update = useSettings(state => state.update);
  return <SwitchRow {...texts} on={on} onChange={chosen => update({ [field]: chosen })} />;
}

type SettingChoiceProps<Field extends FieldOf<string>> = {
  field: Field;
  title: string;
  hint?: ReactNode;
  /**
   * `NoInfer` leaves `field` alone to determine `Field`, so choices can't widen it.
   */
  choices: readonly (readonly [NoInfer<SettingsRecord[Field]>, string])[];
};

export function SettingChoice<Field extends FieldOf<string>>({
  field,
  title,
  hint,
  choices,
}: SettingChoiceProps<Field>) {
  const value = useSettings(state => state[field]);
  const update = useSettings(state => state.update);
  return (
    <SettingRow title={title} hint={hint}>
      <Segmented<SettingsRecord[Field]>
        label={title}
        value={value}
        onChange={chosen => update({ [field]: chosen })}
        choices={choices}
      />
    </SettingRow>
  );
}
