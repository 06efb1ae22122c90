/*
 * Draws two panels about a counterparty from the record handed in: its legal details with a link
 * to their form, and its debt against the credit limit. Neither panel loads or keeps anything
 * itself, so a changed record has to arrive through `party`. In the second panel the percentage
 * from `usedOf` steers the pill, the bar and the wording of the limit together, and a null there
 * switches all three to the state without a limit.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT } from '@/ui/theme';
import { Track } from '@/ui/track';
import type { Counterparty } from '../parties';
import { usedOf, usedTone, useWritesParties } from './rights';

export const HeadLink = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Tap role="link" onPress={onPress}>
    <Text style={kit.link}>{label}</Text>
  </Tap>
);

/**
 * The edit link is drawn only for a user whose claims pass `useWritesParties`. The VAT line needs
 * no dash for an empty value: a payer reads as yes, with the registration day when there is one,
 * and anybody else as no.
 */
export function RequisitesCard({ party }: { party: Counterparty }) {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useWritesParties();
  const { party_type: type, id, vat_payer, vat_registered_on, payment_terms } = party;
  const edit = () => router.navigate({ pathname: '/manage/finance/counterparties/requisites', params: { type, id } });
  return (
    <Panel
      title={t('mobile.fin2.cp.requisites')}
      right={writes && <HeadLink label={t('mobile.fin2.cp.edit_requisites')} onPress={edit} />}
      gap={2}
    >
      <Pair none="—" label={t('mobile.fin2.cp.legal_name')} value={party.legal_name} />
      <Pair none="—" label={t('mobile.fin2.cp.legal_form')} value={party.legal_form} />
      <Pair none="—" mono label={t('mobile.fin2.cp.voen')} value={party.voen} />
      <Pair
        label={t('mobile.fin2.cp.vat_payer')}
        value={
          vat_payer
            ? joined(t('mobile.fin2.yes'), vat_registered_on && fmtDate(vat_registered_on))
            : t('mobile.fin2.no')
        }
      />
      <Pair none="—" label={t('mobile.fin2.cp.legal_address')} value={party.legal_address} />
      <Pair none="—" label={t('mobile.fin2.cp.actual_address')} value={party.address} />
      <Pair none="—" label={t('mobile.fin2.cp.phone')} value={party.phone} />
      <Pair
        none="—"
        label={t('mobile.fin2.cp.payment_terms')}
        value={payment_terms && codeText('mobile.fin2.cp.terms.', payment_terms)}
      />
    </Panel>
  );
}

export function CreditLimit({ party }: { party: Counterparty }) {
  const { t } = useTranslation();
  // The arrow keeps the index and the array, which `map` also passes, away from `numberOf`.
  const [limit, debt, advance] = [party.credit_limit, party.open_balance, party.advance_balance].map((n) =>
    numberOf(n),
  );
  // Rounding comes before the tone is chosen: a debt of 996 on a limit of 1000 gives 100 and is
  // red already, while 894 gives 89 and stays green. A debt of 1500 gives 150, so the bar gets a
  // share of 1.5.
  const pct = usedOf(debt, limit);
  // The 0 only gives `usedTone` a number to work with; without a limit neither the pill nor the
  // bar is drawn.
  const tone = usedTone(pct ?? 0);
  return (
    <Panel
      title={t('mobile.fin2.cp.credit_limit')}
      right={pct !== null && <Pill tone={tone} label={t('mobile.fin2.cp.used_pct', { pct })} />}
      gap={4}
    >
      {pct !== null && <Track share={pct / 100} color={TINT[tone].fg} />}
      <Pair label={t('mobile.fin2.cp.debt')} value={money(debt)} bold="value" />
      <Pair label={t('mobile.fin2.cp.limit')} value={pct === null ? t('mobile.fin2.cp.no_limit') : money(limit)} />
      {advance > 0 && <Pair label={t('mobile.fin2.cp.advance_balance')} value={money(advance)} color={TINT.green.fg} />}
    </Panel>
  );
}
