import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import type { LeaveBalance } from '../leaveBalances';
import { formatBasis } from './basis';

/** What a balance of leave is made up of, without what is left of it. */
export function BalanceLines({ of }: { of: LeaveBalance }) {
  const { t } = useTranslation();
  const basis = formatBasis(of.entitlement_basis);
  return (
    <>
      {basis ? <Text style={kit.muted}>{basis}</Text> : null}
      <Pair label={t('mobile.hr2.w.entitlement')} value={serverQty(of.entitlement_days)} />
      <Pair label={t('mobile.hr2.w.carried')} value={serverQty(of.carried_forward_days)} />
      <Pair label={t('mobile.hr2.w.adjusted')} value={serverQty(of.adjustment_days)} />
      <Pair label={t('mobile.hr2.w.used')} value={serverQty(of.used_days)} />
      <Pair label={t('mobile.hr2.w.reserved')} value={serverQty(of.reserved_days)} />
      {numberOf(of.compensated_days) !== 0 && (
        <Pair label={t('mobile.hr2.w.compensated')} value={serverQty(of.compensated_days)} />
      )}
    </>
  );
}
