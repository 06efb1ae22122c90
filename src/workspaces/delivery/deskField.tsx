import { SelectField } from '@/ui/picker';
import type { Desk } from './cash';
import { useDeliveryText } from './text';

type Props = { desks: readonly Desk[]; value: string | null; onChange: (id: string | null) => void };

/** Which cash desk takes the courier's money. */
export function DeskField({ desks, value, onChange }: Props) {
  const { dl } = useDeliveryText();
  const usual = dl('close_to_default');
  return (
    <SelectField
      title={dl('close_to_desk')}
      captioned
      icon="cash-register"
      placeholder={usual}
      options={[{ id: null, label: usual }, ...desks.map(({ id, name }) => ({ id, label: name }))]}
      selectedId={value}
      onSelect={onChange}
    />
  );
}
