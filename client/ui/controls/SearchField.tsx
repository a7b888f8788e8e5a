import { Search } from 'lucide-react';
import type { ComponentProps } from 'react';
import { Field } from './Field.tsx';

type SearchFieldProps = Omit<ComponentProps<typeof Field>, 'value' | 'onChange'> & {
  /** Accessible name and placeholder, such as "Search members". */
  label: string;
  value: string;
  onChange(words: string): void;
};

/** A field that filters a list as the user types. */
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
