import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ownText } from '@/ui/errors';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { setParams, useParams } from '@/ui/useParams';
import { PickList } from '@/workspaces/customers/pickList';
import type { CustomerRow } from '@/workspaces/customers/records';
import { fetchMyCustomers } from './customers';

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
  const { customer, edit } = useParams<{ customer?: string; edit?: string }>();
  if (customer || edit) return children;
  return <CustomerPickList onPick={({ id, name, phone }) => setParams({ customer: id, name: name || phone || '' })} />;
}
