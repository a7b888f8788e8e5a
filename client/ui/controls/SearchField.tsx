import { Search } from 'lucide-react';
import { Field } from './Field.tsx';

interface SearchFieldProps {
  /** What is looked for, such as "Search members": it stands in the empty field, and names it. */
  label: string;
  value: string;
  onChange(words: string): void;
  className?: string;
}

/** Narrows the list below it while one types. */
export const SearchField = ({ label, value, onChange, className }: SearchFieldProps) => (
  <Field
    size="sm"
    type="search"
    className={className}
    icon={<Search className="s" />}
    aria-label={label}
    placeholder={label}
    value={value}
    onChange={event => onChange(event.target.value)}
  />
);
