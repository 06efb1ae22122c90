/*
 * Draws three kinds of card for the field agent: a customer with his debt, a customer request that
 * still waits, and a shop with goods on deposit. The cards keep no state; they take a finished
 * record as a prop and answer a press by navigating to the customer, the request or the settling
 * of the shop. They share one set of styles, so a change to the row style touches both the
 * customer's and the waiting card.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { fmtDate, joined, money, qty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Avatar, Pill } from '@/ui/rows';
import { kit, ONE_LINE } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { CustomerRequest } from '@/workspaces/customers/requests';
import type { DepositRow } from '@/workspaces/distribution/settlements';
import type { CustomerLine } from './lines';

/**
 * Encoding keeps an id that contains a slash or a question mark within one path segment. The const
 * assertion keeps the type as a template starting with /field/ instead of widening it to string.
 */
const cardOf = (customerId: string) => `/field/${encodeURIComponent(customerId)}` as const;

/** A customer with his debt and the goods on deposit at his shops. */
export function CustomerCard({ line }: { line: CustomerLine }) {
  const { t } = useTranslation();
  const router = useRouter();
  // A customer line holds empty strings where the record had null, so the fallbacks below use ||
  // and not ??: first the name, then the phone, then a dash.
  const { id, name, phone, stores, debt, depositQty, depositValue } = line;
  // Shops and phone share one text. When it comes out empty, the line under the name is left out
  // altogether.
  const sub = joined(stores.join(', '), phone);
  return (
    <Tap onPress={() => router.navigate(cardOf(id))} style={s.row}>
      <Avatar name={name || phone} />
      <View style={kit.fill}>
        <Text style={kit.title} numberOfLines={2}>
          {name || phone || '—'}
        </Text>
        {sub !== '' && (
          <Text style={kit.muted} numberOfLines={2}>
            {sub}
          </Text>
        )}
        {depositQty > 0 && (
          <Text style={[kit.muted, s.deposit]}>
            {t('mobile.field.deposit_short')}:{' '}
            {joined(t('mobile.dist.units', { count: depositQty, qty: qty(depositQty) }), money(depositValue))}
          </Text>
        )}
      </View>
      <View style={s.debt}>
        <Text style={kit.muted}>{t('mobile.field.debt')}</Text>
        <Text style={[kit.amount, debt > 0 && s.owed]}>{money(debt)}</Text>
      </View>
    </Tap>
  );
}

/** A new customer whom the office has not decided on yet. */
export function WaitingCard({ request }: { request: CustomerRequest }) {
  // The id here belongs to the request, not to a customer, so the press leads to the request
  // screen with its kind and not through cardOf.
  const { t } = useTranslation();
  const router = useRouter();
  const { id, name, phone, address } = request;
  return (
    <Tap
      onPress={() => router.navigate(`/field/request?kind=customer&id=${encodeURIComponent(id)}`)}
      style={[s.row, s.dashed]}
    >
      <Avatar name={name} />
      <View style={kit.fill}>
        <Text style={kit.title} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted} numberOfLines={2}>
          {joined(phone, address)}
        </Text>
      </View>
      <Pill tone="orange" label={t('mobile.field.st_pending')} />
    </Tap>
  );
}

/**
 * The caller has to say which side of the row is meant, because isDue and isComing look at
 * different fields and one row can satisfy both. The flag decides the pill, the amount and the
 * button together.
 */
type DepositCardProps = { row: DepositRow; transit: boolean };

/** A shop that has to be counted, or to which goods are on their way. */
export function DepositCard({ row, transit }: DepositCardProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { customer_id, customer_name, store_id, store_name, value, in_transit_value, last_count_no } = row;
  // Matters only when the goods are not in transit: 3 gives the red pill with the days overdue, 0
  // the orange one for today.
  const late = numberOf(row.overdue_days);
  // Without a customer id there is no card to open, so the press does nothing and a transit row
  // loses its confirm button too. Settling goes by store_id and stays possible.
  const customer = customer_id ? () => router.navigate(cardOf(customer_id)) : undefined;
  return (
    <View style={[kit.card, s.card]}>
      <Tap onPress={customer} style={s.open}>
        <View style={s.head}>
          <View style={kit.fill}>
            <Text style={kit.title} numberOfLines={2}>
              {customer_name || '—'}
            </Text>
            <Text style={kit.muted} numberOfLines={ONE_LINE}>
              {store_name}
            </Text>
          </View>
          {transit ? (
            <Pill tone="blue" label={t('dist.place_status.in_transit')} />
          ) : late > 0 ? (
            <Pill tone="red" label={t('mobile.dist.overdue_days', { n: late })} />
          ) : (
            <Pill tone="orange" label={t('mobile.dist.tab_today')} />
          )}
        </View>
        <Text style={kit.amount}>{money(transit ? in_transit_value : value)}</Text>
        <Text style={kit.muted}>
          {last_count_no
            ? t('mobile.dist.last_count', { doc: last_count_no, date: fmtDate(row.last_count_date) })
            : t('mobile.dist.no_count')}
        </Text>
      </Tap>
      {transit ? (
        customer && (
          <Button label={t('mobile.field.confirm_delivery')} icon="truck-delivery-outline" leads onPress={customer} />
        )
      ) : (
        <Button
          label={t('mobile.dist.settle_now')}
          icon="calculator"
          leads
          onPress={() => router.navigate(`/field/settle?store=${encodeURIComponent(store_id)}`)}
        />
      )}
    </View>
  );
}

/**
 * Later keys win in these spreads, so the values written out in row override what kit.card and
 * kit.row set. The debt column stops at 40% of the width to leave room for a long name.
 */
const s = StyleSheet.create({
  row: { ...kit.card, ...kit.row, borderRadius: 14, minHeight: 60, paddingHorizontal: 12, paddingVertical: 10 },
  dashed: { borderStyle: 'dashed', borderColor: colors.textMuted },
  deposit: { color: colors.text },
  debt: { alignItems: 'flex-end', maxWidth: '40%' },
  owed: { color: colors.danger },
  card: { gap: 10, padding: 12 },
  open: { gap: 4 },
  head: { ...kit.row, alignItems: 'flex-start' },
});
