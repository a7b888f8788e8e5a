import { Search } from 'lucide-react';
import type { ComponentProps } from 'react';
import { Field } from './Field.tsx';

type SearchFieldProps = Omit<ComponentProps<typeof Field>, 'value' | 'onChange'> & {
  /** What is looked for, such as "Search members": it names the field, and stands in it while it is empty. */
  label: string;
  value: string;
  onChange(words: string): void;
};

/** Narrows the list below it while one types. */
export const SearchField = ({ label, onChange, ...field }: SearchFieldProps) => (
  <Field
    size="small"
    type="search"
    icon={<Search className="icon-small" />}
    aria-label={label}
    placeholder={label}
    onChange={event => onChange(event.target.value)}
    onClear={() => onChange('')}
    {...field}
  />
);
