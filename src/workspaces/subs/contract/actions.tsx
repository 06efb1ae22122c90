import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { money, unbroken } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { useRecord } from '@/ui/useRecord';
import { billContract } from '../billing';
import { makeRenewalDeal, type SubsContract, setContractStatus } from '../contracts';
import { type Step, stepsOf } from '../steps';
import { whySkipped } from '../texts';
import { dealHref, Link } from './cardParts';

type Props = { of: SubsContract; record: ReturnType<typeof useRecord<SubsContract>> };

/** What can be done with a contract, and what has come of it. */
export function Actions({ of, record }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const bills = useAuthStore(({ claims }) => hasPerm(claims, 'subs.billing.run'));
  const [deal, setDeal] = useState<{ deal_id: string | null; doc_no: string } | null>(null);
  const [made, setMade] = useState<number | null>(null); // invoices
  const { id, due_now } = of;
  const total = money(due_now?.total ?? 0);

  const agrees = (step: Step, message: string) => {
    const title = t(`mobile.subs4.${step}`);
    return ask({ title, message, yes: title, danger: step === 'suspend' });
  };
  const act: typeof record.act = (...of) => {
    setMade(null);
    return record.act(...of);
  };
  const bill = async () => {
    if (!(await agrees('bill_now', t('mobile.subs4.confirm_bill_now', { total })))) return;
    await act(
      'bill_now',
      () => billContract(id),
      ({ made, skipped }) => (skipped ? record.refuse(whySkipped(skipped)) : setMade(made)),
    );
  };
  const renew = async () => {
    if (await agrees('renewal_deal', t('mobile.subs4.confirm_renewal')))
      await act('renewal_deal', () => makeRenewalDeal(id), setDeal);
  };
  const press = async (step: Step) => {
    if (step === 'bill_now') return bill();
    if (step === 'renewal_deal') return renew();
    if (step === 'trial' || step === 'cancel')
      return router.navigate({ pathname: '/subs/contracts/[id]/status', params: { id, action: step } });
    if (await agrees(step, t(`mobile.subs4.confirm_${step}`)))
      await act(step, () => setContractStatus(id, { action: step }));
  };
  const steps = stepsOf(of, bills);
  if (steps.length === 0 && !due_now && !deal && made === null) return null;
  return (
    <Panel title={t('mobile.subs4.actions')}>
      {steps.map(({ step, icon, tone }) => (
        <Button
          key={step}
          look="soft"
          icon={icon}
          tone={tone}
          label={t(`mobile.subs4.${step}`)}
          busy={record.busy === step}
          leads={step === 'trial' || step === 'cancel'}
          onPress={() => press(step)}
        />
      ))}
      {due_now && (
        <Text style={[kit.strong, { color: colors.warning }]}>{unbroken(t('mobile.subs4.due_now', { total }))}</Text>
      )}
      {deal && <Renewed {...deal} />}
      {made !== null && (
        <Text style={[kit.strong, { color: TINT.green.fg }]}>{t('mobile.subs4.run.made', { n: made })}</Text>
      )}
    </Panel>
  );
}

function Renewed({ deal_id, doc_no }: { deal_id: string | null; doc_no: string }) {
  const { t } = useTranslation();
  const text = t('mobile.subs4.renewal_done', { doc: doc_no });
  return deal_id ? <Link text={text} to={dealHref(deal_id)} /> : <Text style={kit.strong}>{text}</Text>;
}
