import type { IconName } from '@/ui/icon';
import { type PickerOption, SelectField } from '@/ui/picker';
import type { ProductDraft } from './draft';

type Change = Partial<ProductDraft> | ((now: ProductDraft) => Partial<ProductDraft>);
export type SectionProps = { draft: ProductDraft; set: (change: Change) => void };

type PickProps = {
  label: string;
  required?: boolean;
  icon?: IconName;
  options: readonly PickerOption[];
  value: string | null;
  onChange: (id: string | null) => void;
};

export const Pick = ({ label, value, onChange, ...field }: PickProps) => (
  <SelectField captioned title={label} placeholder="—" selectedId={value} onSelect={onChange} {...field} />
);
