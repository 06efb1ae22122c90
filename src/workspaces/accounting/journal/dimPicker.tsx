import { useTranslation } from 'react-i18next';
import { type DimensionValue, type dimensionLists, fetchDimensionValues, MOST_VALUES } from '@/core/company/dimensions';
import { type Chosen, FoundField } from '@/ui/listField';
import { useFresh } from '@/ui/useFresh';
import { finErr } from '@/workspaces/finance/errors';

type Props = {
  /** The id of the dimension type. */
  type: string;
  valuesOf: ReturnType<typeof dimensionLists>;
  label: string;
  required?: boolean;
  value: Chosen | null;
  onChange: (value: Chosen | null) => void;
  disabled?: boolean;
};
const asFound = (values: DimensionValue[]) => values.map(({ id, label }) => ({ id, name: label }));

/** Chooses an analytic value of a line. */
export function DimPicker({ type, valuesOf, label, required, ...field }: Props) {
  const { t } = useTranslation();
  const list = useFresh(async () => asFound(await valuesOf(type)), {
    question: type,
    focus: false,
    errorText: finErr,
  });
  return (
    <FoundField
      {...field}
      title={label}
      required={required}
      none={required ? undefined : '—'}
      placeholder={t('mobile.acc3.ui.pick')}
      list={list}
      most={MOST_VALUES}
      search={async (q) => asFound(await fetchDimensionValues(type, q))}
    />
  );
}
