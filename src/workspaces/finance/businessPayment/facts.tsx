import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import type { BusinessPayment } from '../businessPayments';

type Props = { p: BusinessPayment; place?: string; children?: ReactNode };

export function BusinessFacts({ p, place, children }: Props) {
  const { t } = useTranslation();
  return (
    <Panel gap={2}>
      <Pair bold="value" label={t('mobile.misc4.br.f_business')} value={p.business_name || '—'} />
      <Pair bold="value" label={t('mobile.fin2.pay.amount')} value={money(p.amount)} />
      <Pair label={t('mobile.fin2.pay.method')} value={codeText('accounts.', p.method)} />
      <Pair label={t('mobile.fin2.pay.desk')} value={place} none="hide" />
      <Pair label={t('mobile.misc4.reference')} value={p.reference_no || '—'} />
      {children}
    </Panel>
  );
}
