import { useLocalSearchParams, useRouter } from 'expo-router';
import { type ReactNode, useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { errorText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useSearcher } from '@/ui/useSearcher';
import type { CustomerRow } from '@/workspaces/customers/records';
import { type DepositRow, fetchDeposits } from '@/workspaces/distribution/settlements';
import { fetchMyCustomers } from './customers';

const ownText = (e: unknown) => errorText(e, { none: (failure) => (failure as Error).message });

type PickListProps<T> = {
  rows: readonly T[] | null;
  error: string | null;
  onRetry: () => void;
  keyOf: (row: T) => string;
  textsOf: (row: T) => (string | null | undefined)[];
  row: (row: T) => React.ReactElement;
  /** What an empty list says; `all` when there is nothing to search in. */
  none: (all: boolean) => string;
};

/** A whole list to pick from, searched on the phone. */
function PickList<T>({ rows, error, onRetry, keyOf, textsOf, row, none }: PickListProps<T>) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const find = useSearcher(rows, textsOf);
  return (
    <ListFrame
      items={rows && find(shownQuery)}
      keyOf={keyOf}
      row={row}
      head={<SearchBox placeholder={t('mobile.field.search_customers')} value={query} onChangeText={setQuery} inset />}
      error={rows ? null : error}
      onRefresh={onRetry}
      empty={none(rows?.length === 0)}
    />
  );
}

const owes = ({ current_balance }: CustomerRow) => numberOf(current_balance);

/** Who owes most comes first. */
const loadByDebt = async () => (await fetchMyCustomers()).sort((a, b) => owes(b) - owes(a));

export function CustomerPickList({ onPick }: { onPick: (customer: CustomerRow) => void }) {
  const { t } = useTranslation();
  const { data, error, reload } = useFresh(loadByDebt, { focus: false, errorText: ownText });
  return (
    <PickList
      rows={data}
      error={error}
      onRetry={reload}
      keyOf={({ id }) => id}
      textsOf={({ name, phone, address }) => [name, phone, address]}
      none={(all) => t(all ? 'mobile.field.no_customers' : 'mobile.field.pick_customer')}
      row={(customer) => {
        const { name, phone } = customer;
        return (
          <ListRow
            avatar={name || phone || ''}
            title={name || phone || '—'}
            subtitle={name ? phone : null}
            value={money(owes(customer))}
            valueColor={owes(customer) > 0 ? colors.danger : undefined}
            onPress={() => onPick(customer)}
          />
        );
      }}
    />
  );
}

/** A flow with a customer: asks for one first, unless the route names one or a document to change. */
export function CustomerGate({ children }: { children: ReactNode }) {
  const router = useRouter();
  const { customer, edit } = useLocalSearchParams<{ customer?: string; edit?: string }>();
  if (customer || edit) return children;
  return (
    <CustomerPickList onPick={({ id, name, phone }) => router.setParams({ customer: id, name: name || phone || '' })} />
  );
}

const loadStores = async () => (await fetchDeposits('all')).rows;

/** A flow with a shop that holds the company's goods. */
export function StoreGate({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { store, id } = useLocalSearchParams<{ store?: string; id?: string }>();
  const named = Boolean(store || id);
  const { data, error, reload } = useFresh(named ? null : loadStores, { focus: false, errorText: ownText });
  if (named) return children;
  return (
    <PickList<DepositRow>
      rows={data}
      error={error}
      onRetry={reload}
      keyOf={({ store_id }) => store_id}
      textsOf={({ customer_name, store_name }) => [customer_name, store_name]}
      none={() => t('mobile.field.no_deposit')}
      row={({ store_id, store_name, customer_name, value }) => (
        <ListRow
          avatar={customer_name || store_name}
          title={customer_name || store_name}
          subtitle={customer_name ? store_name : null}
          value={money(value)}
          onPress={() => router.setParams({ store: store_id })}
        />
      )}
    />
  );
}
