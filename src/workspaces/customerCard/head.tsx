/*
 * Draws the top of the customer page: who the customer is with the call and map buttons, then the
 * money figures. `Head` and `Tiles` both read the summary, which is there from the start, and fill
 * in from `details`, whose profile may still be missing. Neither loads anything; what is missing
 * is left out, replaced by a dash or taken from another field.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { openInMaps, toLatLng } from '@/core/position';
import { codeText } from '@/i18n/codeText';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { daysSince } from '@/ui/days';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, joined, money, useStatusLabel } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Avatar, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { statusTone, TINT } from '@/ui/theme';
import { useNow } from '@/ui/useDay';
import type { CustomerProfile } from '@/workspaces/customers/records';
import type { CustomerCardSummary } from '@/workspaces/customers/summary';
import { owed } from './pieces';
import { commonUnit, n, openDebts, qtyText, storeNames, thisMonth } from './rules';
import type { CardDetails } from './useCard';

/**
 * Tier, status and payment terms each get a pill only when filled in, so the row may hold none to
 * three.
 */
function Marks({ profile }: { profile: CustomerProfile }) {
  const statusLabel = useStatusLabel();
  const { tier, status, financial_summary } = profile;
  const terms = financial_summary.payment_terms;
  return (
    <View style={s.pills}>
      {tier && <Pill tone="orange" label={statusLabel(tier)} />}
      {status && <Pill tone={statusTone(status)} label={statusLabel(status)} />}
      {terms && <Pill tone="blue" label={codeText('mobile.mgmt.terms_', terms)} />}
    </View>
  );
}

/**
 * `name` is already resolved by the page and may be the phone number; `details` may be partly
 * loaded.
 */
type HeadProps = {
  summary: CustomerCardSummary;
  name: string;
  details: CardDetails;
  /** Offers to say where the customer is, while nobody has. */
  onLocate?: Press;
  /**
   * Shows the locate button as busy while a capture started from the action sheet is running.
   */
  locating: boolean;
};

/** Who it is, where, and the two things that are done most. */
export function Head({ summary, name, details, onLocate, locating }: HeadProps) {
  const { t } = useTranslation();
  const { phone, address, latitude, longitude } = summary.customer;
  // The place decides the second button: with one, directions; without one, the offer to set it,
  // and that only if `onLocate` was given.
  const place = toLatLng(latitude, longitude);
  const stores = storeNames(details.stores, summary).join(', ');
  // Without stores the first entry is an empty string, and `filter(Boolean)` drops it like a
  // missing address. A customer with just an address thus gets one line and no bare store label.
  const where = [stores && `${t('mobile.field.store')}: ${stores}`, address].filter(Boolean);
  return (
    <Panel gap={10}>
      <View style={kit.row}>
        <Avatar name={name} size={48} />
        <View style={s.texts}>
          <Text style={kit.heading}>{name}</Text>
          {!!phone && phone !== name && <Text style={kit.text}>{phone}</Text>}
          {where.map((line) => (
            <Text key={line} style={kit.muted} numberOfLines={2}>
              {line}
            </Text>
          ))}
        </View>
      </View>
      {details.profile && <Marks profile={details.profile} />}
      <View style={s.buttons}>
        {!!phone && (
          <Button
            look="soft"
            icon="phone-outline"
            label={t('mobile.field.call')}
            style={kit.fill}
            onPress={() => openLink(telUrl(phone))}
          />
        )}
        {place ? (
          <Button
            look="soft"
            icon="navigation-variant-outline"
            label={t('mobile.field.directions')}
            style={kit.fill}
            onPress={() => openInMaps(place, name)}
          />
        ) : (
          onLocate && (
            <Button
              look="soft"
              tone="orange"
              icon="map-marker-alert-outline"
              label={t('mobile.field.set_location')}
              style={kit.fill}
              busy={locating}
              onPress={onLocate}
            />
          )
        )}
      </View>
    </Panel>
  );
}

/**
 * `hasDeposit` comes from the page rather than being worked out here, so the tiles agree with the
 * tabs on it.
 */
type TilesProps = { summary: CustomerCardSummary; details: CardDetails; hasDeposit: boolean };

/** What the customer owes, holds, bought and paid. */
export function Tiles({ summary, details, hasDeposit }: TilesProps) {
  const { t } = useTranslation();
  const now = useNow();
  const { totals, collections } = summary;
  const { profile, depositLines } = details;
  // The order matters: the first debt is taken as the oldest, and its age is the number of days in
  // the debt tile.
  const debts = openDebts(summary);
  // The month is counted from the same `now` as the debt's age, so both figures of one render
  // refer to the same moment.
  const month = thisMonth(summary, new Date(now));
  // The first collection is shown as the last payment, which relies on the list coming newest
  // first. An empty list gives undefined, and the tile shows a dash.
  const [last] = collections;
  // May be absent, and then the large figure is left out. A balance of zero is a value and is
  // shown.
  const total = totals.total_balance;
  // Without a current balance the debt takes its place. The deposit share is what remains of the
  // total: a total of 500 with 200 current reads as 300 deposit and 200 current.
  const current = n(totals.current_balance ?? totals.debt);
  const monthly = (label: string) => `${label} · ${t('mobile.field.this_month')}`;
  // A total below zero is green instead of getting its colour from `owed`. The second tile always
  // has a content, the deposit or what is overdue, so the grid keeps its two rows of two.
  return (
    <>
      {total != null && (
        <Figure
          label={t('mobile.field.total_balance')}
          value={money(n(total))}
          size={24}
          color={n(total) < 0 ? TINT.green.fg : owed(n(total))}
          sub={t('mobile.field.total_balance_sub', { deposit: money(n(total) - current), current: money(current) })}
        />
      )}
      <Figures across={2}>
        <Figure
          label={t('mobile.field.debt_to_me')}
          value={money(n(totals.debt))}
          color={owed(n(totals.debt))}
          sub={
            debts.length > 0
              ? t('mobile.field.debt_docs', { n: debts.length, days: daysSince(debts[0].created_at, now) })
              : t('mobile.field.no_debt')
          }
        />
        {hasDeposit ? (
          <Figure
            label={t('mobile.field.deposit_in')}
            value={qtyText(totals.deposit_qty, commonUnit(depositLines))}
            sub={joined(money(n(totals.deposit_value)), t('mobile.field.at_price'))}
          />
        ) : (
          <Overdue profile={profile} />
        )}
        <Figure
          label={monthly(t('mobile.field.sales'))}
          value={money(month.sales)}
          color={TINT.green.fg}
          sub={t('mobile.field.n_docs', { n: month.salesCount })}
        />
        <Figure
          label={monthly(t('mobile.field.collections'))}
          value={money(month.collections)}
          sub={last ? `${t('mobile.field.last')}: ${joined(fmtDate(last.created_at), money(n(last.amount)))}` : '—'}
        />
      </Figures>
    </>
  );
}

/**
 * Stands where the deposit tile would be. Without a profile it shows dashes, since a zero would
 * claim that nothing is overdue. Only a missing credit falls back to the lifetime spend; a credit
 * of 0 is still shown as credit.
 */
function Overdue({ profile }: { profile: CustomerProfile | null }) {
  const { t } = useTranslation();
  if (!profile) return <Figure label={t('mobile.customers.overdue')} value="—" sub="—" />;
  const { overdue_amount, available_credit } = profile.financial_summary;
  return (
    <Figure
      label={t('mobile.customers.overdue')}
      value={money(n(overdue_amount))}
      color={owed(n(overdue_amount))}
      sub={
        available_credit == null
          ? `${t('mobile.customers.lifetime_spend')}: ${money(n(profile.lifetime_spend))}`
          : `${t('mobile.customers.available_credit')}: ${money(n(available_credit))}`
      }
    />
  );
}

/**
 * The pills wrap on to another line when they do not fit; the buttons share one row.
 */
const s = StyleSheet.create({
  texts: { flex: 1, gap: 2 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  buttons: { flexDirection: 'row', gap: 8 },
});
