import { ChipSet } from '@/ui/chipSet';
import { useFresh } from '@/ui/useFresh';
import { avtoErr } from '../errors';
import { type AvtoBay, fetchBays } from '../serviceLists';

const active = async () => (await fetchBays()).filter((bay) => bay.active).sort((a, b) => a.sort - b.sort);

/** The bays on which a car can be planned. `data` is null until they are there. */
export const useBays = () => useFresh(active, { errorText: avtoErr });

type Props = {
  bays: readonly AvtoBay[];
  value: string | null;
  onChange: (bay: string | null) => void;
  /** Pressed again, the chosen one is let go. */
  mayClear?: boolean;
};

export const BayChips = ({ bays, value, onChange, mayClear }: Props) => (
  <ChipSet
    options={bays.map(({ id }) => id)}
    value={value ?? undefined}
    onChange={(id) => onChange(mayClear && id === value ? null : id)}
    labelOf={(id) => bays.find((bay) => bay.id === id)?.name ?? ''}
  />
);
