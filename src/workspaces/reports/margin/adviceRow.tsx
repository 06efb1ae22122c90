import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { Button } from '@/ui/button';
import { money, NONE } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { useRecord } from '@/ui/useRecord';
import type { PmRow } from '../productMargin';
import { daysText, pct, qty } from '../report/format';
import { FactRow } from '../report/rows';
import { ClassPill } from './figures';
import { draftOrder, useDrafted, type useMayOrder } from './ordering';
import { adviceText } from './rules';

type Props = {
  of: PmRow;
  first: boolean;
  /** The month of the forecast. */
  month: string;
  /** For those who may order goods. */
  ordering: (ReturnType<typeof useMayOrder> & Pick<ReturnType<typeof useRecord>, 'act' | 'busy'>) | undefined;
};

/** A product with what to do about it. */
export function AdviceRow({ of, first, month, ordering }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const open = () =>
    router.navigate({ pathname: '/manage/reports/product-margin/[id]', params: { id: of.product_id } });
  const drafted = useDrafted(open); // there a vendor can be chosen
  const amount = of.suggested_qty ?? 0;
  const order = async ({ mayOrder, act }: NonNullable<typeof ordering>) => {
    const question = t('mobile.rep3.pm_po_confirm', { name: of.name, qty: qty(amount) });
    if (await mayOrder(of.product_id, question))
      await act(of.product_id, () => draftOrder(of.product_id, amount), drafted);
  };
  const forecast = () => {
    if (of.forecast_qty !== null) return t('mobile.rep3.pm.pcs', { qty: qty(of.forecast_qty) });
    return of.dead ? NONE : t('mobile.rep3.pm.few_data');
  };
  return (
    <>
      <FactRow
        first={first}
        title={of.name}
        sub={adviceText(t, of)}
        value={of.dead ? NONE : money(of.margin)}
        badge={<ClassPill of={of.group} />}
        facts={[
          [t('mobile.rep3.pm.c_margin_pct'), pct(of.margin_pct)],
          [t('mobile.rep3.pm.c_forecast', { month }), forecast()],
          [t('mobile.rep3.pm.c_days_left'), daysText(t, of.days_left)],
        ]}
        onPress={open}
      />
      {ordering && of.action === 'reorder' && numberOf(amount) > 0 && (
        <Button
          look="soft"
          label={t('mobile.rep3.pm.po_create')}
          busy={[ordering.asks, ordering.busy].includes(of.product_id)}
          onPress={() => order(ordering)}
          style={s.order}
        />
      )}
    </>
  );
}

const s = StyleSheet.create({ order: { marginBottom: 12 } });
