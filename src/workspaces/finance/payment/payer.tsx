/*
 * Lets the user pick who pays and shows how that customer stands: balance, overdue amount, credit
 * left, a block and the ways to related pages. The chosen payer belongs to the caller; only the
 * open or closed state of the search sheet is kept here. A pick goes up through `onPick`, comes
 * back as `payer`, and `Standing` then reads its figures through `figureOf`, which hides whether
 * the payer came from the search or is a whole record.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { FieldBox } from '@/ui/fieldBox';
import { FormSection } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { CustomerSearchSheet } from '@/workspaces/customers/customerSearchSheet';
import type { CustomerProfile, CustomerRow } from '@/workspaces/customers/records';
import { useCustomerCard } from './customerCard';

/** From the search, or the whole record. */
export type Payer = CustomerRow | CustomerProfile;
type Figure = 'current_balance' | 'overdue_amount' | 'available_credit';

/** The record of a customer has his figures beside the summary or in it. */
const figureOf = (payer: Payer, name: Figure): number | null => {
  // The figure on the payer itself comes first, and the summary is read only where the payer has
  // one. With `??` a real 0 counts as a figure and does not fall through to the summary.
  const figure = payer[name] ?? ('financial_summary' in payer ? payer.financial_summary?.[name] : null);
  // The loose comparison catches undefined too, so a figure that is absent stays null and is not
  // turned into a number.
  return figure == null ? null : numberOf(figure);
};

type Props = {
  payer: Payer | null;
  /** Why the customer that the screen was opened for is not there. */
  error: string | null;
  /**
   * Offered along with `error` only while there is no payer: somebody picked from the search
   * replaces the failure with his standing.
   */
  onRetry: () => Promise<unknown>;
  onPick: (payer: Payer) => void;
};

/** Who pays, and how he stands. */
export function PayerSection({ payer, error, onRetry, onPick }: Props) {
  const { t } = useTranslation();
  const [searching, setSearching] = useState(false);
  const title = t('mobile.fin2.pay.customer');
  return (
    <FormSection icon="account-outline" title={title}>
      <FieldBox
        name={title}
        text={payer && joined(payer.name, payer.phone)}
        placeholder={t('mobile.fin2.pay.pick_customer')}
        onPress={() => setSearching(true)}
      />
      {payer ? <Standing payer={payer} /> : error && <PageState inline error={error} onRetry={onRetry} />}
      <CustomerSearchSheet
        visible={searching}
        onPick={(found) => {
          setSearching(false);
          onPick(found);
        }}
        onClose={() => setSearching(false)}
      />
    </FormSection>
  );
}

function Standing({ payer }: { payer: Payer }) {
  const { t } = useTranslation();
  const router = useRouter();
  // Asks for the field card first and takes the office one when the menu does not allow it. With
  // neither the result is null, and the button is left out.
  const openCard = useCustomerCard('field');
  // An unknown balance or overdue amount counts as 0, and its line is left out. The sign of the
  // balance picks the wording: 120 is a debt of 120 in red, -30 an advance of 30 in green.
  const [balance, overdue] = [figureOf(payer, 'current_balance') ?? 0, figureOf(payer, 'overdue_amount') ?? 0];
  // Stays null when unknown, unlike the two above, because a credit of 0 is worth telling: it is
  // shown in red, while an unknown one is not shown.
  const credit = figureOf(payer, 'available_credit');
  const [red, green] = [TINT.red.fg, TINT.green.fg];
  return (
    <Panel gap={4} pad={12}>
      {balance !== 0 && (
        <Pair
          label={t(balance > 0 ? 'mobile.fin2.pay.owes' : 'mobile.fin2.pay.advance_balance')}
          value={money(Math.abs(balance))}
          color={balance > 0 ? red : green}
        />
      )}
      {overdue > 0 && <Pair label={t('mobile.fin2.pay.overdue')} value={money(overdue)} color={red} />}
      {credit !== null && (
        <Pair label={t('mobile.fin2.pay.available_credit')} value={money(credit)} color={credit > 0 ? green : red} />
      )}
      {payer.status === 'blocked' && <Text style={[kit.strong, { color: red }]}>{t('mobile.fin2.pay.blocked')}</Text>}
      {(payer.branch_count ?? 0) > 0 && (
        <Notice tone="blue" text={t('mobile.fin2.bp.notice')}>
          <Button
            look="soft"
            size="s"
            tone="blue"
            label={t('mobile.fin2.bp.open')}
            onPress={() =>
              router.navigate({ pathname: '/manage/finance/business-payment/[id]', params: { id: payer.id } })
            }
          />
        </Notice>
      )}
      {openCard && (
        <Button
          look="soft"
          size="s"
          icon="card-account-details-outline"
          label={t('mobile.fin2.pay.open_card')}
          onPress={() => openCard(payer.id)}
        />
      )}
    </Panel>
  );
}
