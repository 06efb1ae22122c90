import { useTranslation } from 'react-i18next';
import { money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { sumMoney } from '@/ui/numbers';
import type { SettlementDetail } from './settlements';

/** That a customer has paid more than is `due` in the end, as when an approver writes off what he had paid for. */
export function GoesBack({ settlement: { status, paid_now }, due }: { settlement: SettlementDetail; due: number }) {
  const { t } = useTranslation();
  const back = sumMoney([paid_now, -due]);
  if (back <= 0 || (status !== 'pending_approval' && status !== 'posted')) return null;
  const text = t('mobile.dist4.goes_back', { taken: money(paid_now), back: money(back) });
  return <Notice tone="orange" icon="cash-refund" text={text} />;
}
