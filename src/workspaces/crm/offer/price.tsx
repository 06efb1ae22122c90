import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Text, View } from 'react-native';
import { i18n } from '@/i18n/i18n';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { decimal, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { crmErr } from '../errors';
import { type OfferPreview, type OfferTerms, previewLeadOffer } from '../leads';
import type { PricePlan } from '../meta';
import { perCycle } from '../plans';

const PAUSE = 400;

/**
 * The price of an offer while it is being put together, each with the number of users that it is for. While the `terms` of
 * the chosen plans can't be read, as with a discount half typed, the last price stays.
 */
export function useOfferPrice(lead: string, terms: OfferTerms | null, isChosen: boolean) {
  const [tries, setTries] = useState(0);
  const [last, setLast] = useState(terms);
  const asked = terms ?? (isChosen ? last : null);
  if (JSON.stringify(asked) !== JSON.stringify(last)) setLast(asked);
  const ask = async () => {
    if (!asked) throw new Error('nothing to price');
    return { users: asked.users, preview: await previewLeadOffer(lead, asked) };
  };
  const { data, error, busy } = useAnswer(ask, asked && JSON.stringify([asked, tries]), {
    ...{ wait: PAUSE, keep: true, errorText: crmErr },
  });
  return {
    data,
    error: busy ? null : error,
    /** Whether it is the price of what is chosen now. */
    isCurrent: terms !== null && data !== null && !busy && !error,
    retry: () => setTries(tries + 1),
  };
}

export const priceTexts = (users: number, { monthly, yearly, yearly_discount_pct }: OfferPreview) => [
  `${i18n.t('crm.offer2.monthly', { n: users })}: ${money(monthly)}`,
  `${i18n.t('crm.offer2.prepaid', { p: decimal(numberOf(yearly_discount_pct)) })}: ${money(yearly)}`,
];

type Props = { price: ReturnType<typeof useOfferPrice>; plans: readonly PricePlan[]; onRetry: () => void };

export function OfferPrice({ price: { data, error, isCurrent }, plans, onRetry }: Props) {
  const { t } = useTranslation();
  if (!data && !error) return <ActivityIndicator color={colors.primary} />;
  return (
    <>
      {error && (
        <>
          <ErrorLine text={error} />
          <Button look="soft" icon="refresh" label={t('common.retry')} onPress={onRetry} />
        </>
      )}
      {data && (
        <View style={!isCurrent && { opacity: 0.45 }}>
          <Sums users={data.users} of={data.preview} plans={plans} />
        </View>
      )}
    </>
  );
}

type SumsProps = { users: number; of: OfferPreview; plans: readonly PricePlan[] };

function Sums({ users, of, plans }: SumsProps) {
  const { t } = useTranslation();
  const cycleOf = (id: string) => plans.find((plan) => plan.id === id)?.cycle ?? 'once';
  return (
    <>
      {of.lines.map(({ plan_id, name, amount }) => (
        <Pair key={plan_id} label={name} value={perCycle(amount, cycleOf(plan_id))} />
      ))}
      <Pair line="above" bold="both" label={t('crm.offer2.monthly', { n: users })} value={money(of.monthly)} />
      <Pair
        label={t('crm.offer2.prepaid', { p: decimal(numberOf(of.yearly_discount_pct)) })}
        value={money(of.yearly)}
        bold="value"
      />
      <Pair label={t('crm.offer2.saving')} value={money(of.saving)} color={TINT.green.fg} />
      {numberOf(of.one_off) > 0 && <Pair label={t('crm.offer2.once')} value={money(of.one_off)} bold="value" />}
      <Text style={kit.muted}>{t(of.prices_with_vat ? 'crm.offer2.with_vat' : 'crm.offer2.no_vat')}</Text>
    </>
  );
}
