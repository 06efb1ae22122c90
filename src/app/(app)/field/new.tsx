import { type Href, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChoiceRow } from '@/ui/choiceRow';
import type { IconName } from '@/ui/icon';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { fetchDeposits } from '@/workspaces/distribution/settlements';
import { fetchMyCustomers } from '@/workspaces/field/customers';
import { fetchOrderFlowSettings, type OrderFlowSettings } from '@/workspaces/field/orders';
import { fetchCustomerRequestMode, fetchDepositReturnMode } from '@/workspaces/field/requests';

type Key = 'order' | 'settle' | 'return' | 'pay' | 'deliver' | 'van' | 'customer';
type Action = {
  key: Key;
  icon: IconName;
  tint: Tone;
  label: string;
  route: string;
  /** The office decides, unless the company's settings say otherwise. */
  approval?: boolean;
  customer?: boolean;
  perm?: string;
  deposits?: boolean;
};
type Modes = { flow: OrderFlowSettings | null; returns: boolean; customers: boolean };

/** Whether an action is settled at once, by the company's own settings. */
function direct(key: Key, { flow, returns, customers }: Modes): boolean {
  if (key === 'order') return flow !== null && (!flow.approval_expeditor || flow.approver_own_skip === true);
  return (key === 'return' && !returns) || (key === 'customer' && !customers);
}

/** What the agent may begin, for a customer or without one. */
export default function NewAction() {
  const { t } = useTranslation();
  const router = useRouter();
  const params = useParams<{ customer?: string; action?: string }>();
  const allowed = useMenuAllowed();
  const claims = useAuthStore((s) => s.claims);
  const customers = useFresh(fetchMyCustomers, { focus: false });
  const [modes, setModes] = useState<Modes>({ flow: null, returns: true, customers: true });
  const held = useFresh(() => fetchDeposits('all'), { focus: false });
  const deposits = held.data?.rows ?? null;
  const [chosen, setChosen] = useState(params.customer ?? null);
  const [pickStore, setPickStore] = useState(false);

  useEffect(() => {
    const put = (change: Partial<Modes>) => setModes((m) => ({ ...m, ...change }));
    fetchOrderFlowSettings().then(
      (flow) => put({ flow }),
      () => {},
    );
    fetchDepositReturnMode().then((returns) => put({ returns }));
    fetchCustomerRequestMode().then((customers) => put({ customers }));
  }, []);

  // The office has a form of its own for a new customer, which asks nobody.
  const byAgent = allowed('/field/new-customer');
  const ACTIONS: Action[] = [
    {
      key: 'order',
      icon: 'cart-outline',
      tint: 'purple',
      label: t('mobile.field.kind_order'),
      route: '/field/order',
      approval: true,
      customer: true,
      perm: 'sales_orders.write',
    },
    {
      key: 'settle',
      icon: 'clipboard-check-outline',
      tint: 'blue',
      label: t('mobile.dist.settlement'),
      route: '/field/settle',
      approval: true,
      customer: true,
      deposits: true,
    },
    {
      key: 'return',
      icon: 'undo-variant',
      tint: 'orange',
      label: t('mobile.field.kind_return'),
      route: '/field/return-kind',
      approval: true,
      customer: true,
    },
    {
      key: 'pay',
      icon: 'cash',
      tint: 'green',
      label: t('mobile.field.collect'),
      route: '/field/pay',
      customer: true,
      perm: 'ar.write',
    },
    {
      key: 'deliver',
      icon: 'truck-check-outline',
      tint: 'teal',
      label: t('mobile.field.confirm_delivery'),
      route: '/field/deliver',
      deposits: true,
    },
    {
      key: 'van',
      icon: 'truck-outline',
      tint: 'pink',
      label: t('mobile.field.van_sale'),
      route: '/field/van-sale',
      customer: true,
      perm: 'sales_orders.write',
    },
    {
      key: 'customer',
      icon: 'account-plus-outline',
      tint: 'green',
      label: t('mobile.field.cr_new'),
      ...(byAgent
        ? { route: '/field/new-customer', approval: true }
        : { route: '/manage/customers/new', perm: 'customers.write' }),
    },
  ];
  const shown = ACTIONS.filter(
    ({ route, perm, deposits: asks }) =>
      allowed(route) && (!perm || hasPerm(claims, perm)) && (!asks || deposits !== null),
  );
  const stores = deposits?.filter(({ customer_id }) => customer_id === chosen) ?? [];

  const settle = (store: string) => router.replace(`/field/settle?store=${encodeURIComponent(store)}`);
  const run = (key: Key) => {
    if (key === 'settle') return stores.length === 1 ? settle(stores[0].store_id) : setPickStore(true);
    const action = ACTIONS.find((one) => one.key === key);
    if (!action) return;
    const customer = chosen && key !== 'customer' ? `?customer=${encodeURIComponent(chosen)}` : '';
    const row = customers.data?.find(({ id }) => id === chosen);
    const named = ['order', 'van', 'return'].includes(key);
    const name = named ? `&name=${encodeURIComponent(row?.name || row?.phone || '')}` : '';
    router.replace((action.route + customer + (customer && name)) as Href);
  };

  // A link can name what is to be done: it is done as soon as the customers are there, and again for another customer.
  const ready = customers.data !== null;
  const wanted = ACTIONS.some(({ key }) => key === params.action) ? (params.action as Key) : null;
  const [ranFor, setRanFor] = useState<string | null>(null);
  useEffect(() => {
    if (!ready || !chosen || !wanted || ranFor === chosen) return;
    setRanFor(chosen);
    run(wanted);
  });

  if (!customers.data) return <PageState error={customers.error} onRetry={customers.reload} />;
  return (
    <PageScroll>
      <SelectField
        title={t('mobile.field.customer')}
        captioned
        required
        placeholder={t('mobile.field.pick_customer')}
        options={customers.data.map(({ id, name, phone }) => ({
          id,
          label: name || phone || '—',
          sub: name ? phone : null,
        }))}
        selectedId={chosen ?? undefined}
        onSelect={(id) => {
          setChosen(id);
          setPickStore(false);
        }}
      />
      {pickStore && (
        <Panel title={t('mobile.field.st_pick_store')}>
          {!deposits && <PageState inline error={held.error} onRetry={held.reload} />}
          {deposits && stores.length === 0 && <Text style={kit.muted}>{t('mobile.field.no_deposit')}</Text>}
          <MenuGroup>
            {stores.map(({ store_id, store_name }, i) => (
              <MenuRow
                key={store_id}
                icon="store-outline"
                tint="blue"
                title={store_name}
                lines={2}
                first={i === 0}
                onPress={() => settle(store_id)}
              />
            ))}
          </MenuGroup>
        </Panel>
      )}
      {shown.map((action) => {
        const now = direct(action.key, modes);
        const waits = action.approval && !now;
        const atOnce = action.key === 'order' ? t('mobile.field.goes_instant') : t('mobile.field.recorded_now');
        return (
          <ChoiceRow
            key={action.key}
            icon={action.icon}
            tint={action.tint}
            label={action.label}
            sub={waits ? t('mobile.field.goes_approval') : atOnce}
            subTone={waits ? 'orange' : 'green'}
            disabled={
              (action.customer && !chosen) ||
              (action.key === 'settle' && chosen !== null && deposits !== null && stores.length === 0)
            }
            onPress={() => run(action.key)}
          />
        );
      })}
      {!chosen && <Text style={kit.muted}>{t('mobile.field.pick_customer_first')}</Text>}
    </PageScroll>
  );
}
