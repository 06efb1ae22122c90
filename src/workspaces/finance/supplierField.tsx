import { type ChoiceProps, FoundField } from '@/ui/listField';
import { useFresh } from '@/ui/useFresh';
import { fetchSuppliers, MOST_SUPPLIERS } from './parties';

const findSuppliers = async (text?: string) =>
  (await fetchSuppliers(text)).map(({ id, name, voen }) => ({ id, name, sub: voen }));

export function SupplierField(field: ChoiceProps) {
  const list = useFresh(() => findSuppliers(), { focus: false });
  return <FoundField {...field} list={list} most={MOST_SUPPLIERS} search={findSuppliers} />;
}
