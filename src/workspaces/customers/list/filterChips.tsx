import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChipRow, SelectChip } from '@/ui/filters';
import type { PickerOption } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import {
  ALL_TIERS,
  asksBranches,
  DEBTS,
  isFiltered,
  LAST_PURCHASES,
  type ListFilter,
  noFilter,
  STATUSES,
  type Switches,
  TERMS,
} from './filter';

type Named = { id: string; name: string };
type Props = {
  filter: ListFilter;
  set: (change: Partial<ListFilter>) => void;
  switches: Switches;
  regions: readonly string[];
  agents: readonly Named[];
  businesses: readonly Named[];
  branchTypes: readonly Named[];
  priceLists: readonly Named[];
};

export function CustomerFilterChips({ filter, set, switches, ...choices }: Props) {
  const { t } = useTranslation();
  const { hidden, agents } = switches;
  const ofBranches = asksBranches(filter, switches);
  const all: PickerOption = { id: null, label: t('mobile.cust3.list.all') };
  const named = (rows: readonly Named[]) => rows.map(({ id, name }) => ({ id, label: name }));

  /** A filter with a fixed set of codes. */
  const codes = <K extends 'status' | 'debt' | 'last_purchase' | 'terms' | 'tier'>(
    name: K,
    short: 'status' | 'debt' | 'last' | 'terms' | 'tier',
    values: readonly ListFilter[K][],
  ) => (
    <SelectChip
      key={name}
      title={t(`mobile.cust3.list.f_${short}`)}
      options={values.map((id) => ({
        id,
        label: id === 'all' ? all.label : t(`mobile.cust3.list.${short}_${id}` as 'mobile.cust3.list.tier_gold'),
      }))}
      value={filter[name]}
      allId={noFilter[name]}
      onChange={(id) => set({ [name]: id })}
    />
  );
  /** A filter by one of the company's records. */
  const records = (name: 'expeditor' | 'region' | 'business' | 'branch_type' | 'price_list', options: PickerOption[]) =>
    !hidden(`field.${name}_filter`) && (
      <SelectChip
        key={name}
        title={t(`mobile.cust3.list.f_${name}`)}
        options={[all, ...options]}
        value={filter[name]}
        onChange={(id) => set({ [name]: id })}
      />
    );
  return (
    <ChipRow>
      {codes('status', 'status', STATUSES)}
      {agents &&
        records('expeditor', [{ id: 'none', label: t('mobile.cust3.list.no_expeditor') }, ...named(choices.agents)])}
      {choices.regions.length > 0 &&
        records(
          'region',
          choices.regions.map((name) => ({ id: name, label: name })),
        )}
      {ofBranches && records('business', named(choices.businesses))}
      {ofBranches && choices.branchTypes.length > 0 && records('branch_type', named(choices.branchTypes))}
      {choices.priceLists.length > 0 &&
        records('price_list', [
          { id: 'none', label: t('mobile.cust3.list.no_price_list') },
          ...named(choices.priceLists),
        ])}
      {!hidden('field.debt_filter') && codes('debt', 'debt', DEBTS)}
      {!hidden('field.last_filter') && codes('last_purchase', 'last', LAST_PURCHASES)}
      {!hidden('field.terms_filter') && codes('terms', 'terms', TERMS)}
      {codes('tier', 'tier', ALL_TIERS)}
      {isFiltered(filter) && (
        <Tap onPress={() => set(noFilter)}>
          <Text style={kit.link}>{t('mobile.cust3.list.clear')}</Text>
        </Tap>
      )}
    </ChipRow>
  );
}
