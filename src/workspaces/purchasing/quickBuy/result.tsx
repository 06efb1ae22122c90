import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useLink } from '@/ui/useLink';
import type { FoundQuickBuy, QuickBuyResult, QuickBuyVendor } from '../quickBuy';

type Props = {
  /** Or what was sent, when its answer was lost and only its orders are known to be there. */
  result: QuickBuyResult | FoundQuickBuy;
  onAgain: () => void;
};

/** What a purchase has made. */
export function QuickBuyDone({ result, onAgain }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const sum =
    'vendors' in result ? result.grand_total : sumMoney(result.lines.map((one) => one.qty * one.purchase_price));
  const total = `${t('mobile.misc4.qb.grand_total')}: ${money(sum)}`;
  return (
    <PageScroll>
      <Notice tone="green" icon="check-circle-outline">
        <Text style={kit.strong}>{t('mobile.misc4.qb.success_title')}</Text>
        {'vendors' in result ? (
          <>
            <Text style={kit.text}>{t('mobile.misc4.qb.success_subtitle', { no: result.quick_buy_no })}</Text>
            <Text style={kit.muted}>
              {joined(
                `${t('mobile.misc4.qb.vendors_count')}: ${result.vendors.length}`,
                `${t('mobile.misc4.qb.s_products_created')}: ${result.products_created}`,
                total,
              )}
            </Text>
          </>
        ) : (
          <>
            <Text style={kit.text}>{t('mobile.misc4.qb.success_found')}</Text>
            <Text style={kit.muted}>
              {joined(
                total,
                result.payment_account ? codeText('accounts.', result.payment_account) : t('mobile.misc4.qb.pay_later'),
              )}
            </Text>
          </>
        )}
      </Notice>
      {'unlike' in result && (
        <Notice tone="orange" text={t('mobile.misc4.qb.found_unlike', { order: result.unlike })} />
      )}
      {'vendors' in result ? (
        result.vendors.map((vendor) => <Vendor key={vendor.po_id} vendor={vendor} />)
      ) : (
        <Button
          look="soft"
          label={t('nav.purchase_orders')}
          onPress={() => router.navigate('/manage/purchasing/orders')}
        />
      )}
      <Button size="l" label={t('mobile.misc4.qb.new_quick_buy')} onPress={onAgain} />
    </PageScroll>
  );
}

function Vendor({ vendor }: { vendor: QuickBuyVendor }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { supplier_name, payable_id, payable_status: status } = vendor;
  const debt = useLink()({ pathname: '/manage/purchasing/payables/[id]', params: { id: payable_id ?? '' } });
  const created = vendor.created_product_ids.length;
  return (
    <Panel
      title={vendor.supplier_created ? `${supplier_name} (${t('mobile.misc4.qb.created')})` : supplier_name}
      right={<Text style={kit.amount}>{money(vendor.subtotal)}</Text>}
    >
      {vendor.grn_no && <Pair label={t('mobile.misc4.qb.s_grn')} value={vendor.grn_no} none="hide" />}
      {created > 0 && <Pair label={t('mobile.misc4.qb.s_products_created')} value={String(created)} />}
      {numberOf(vendor.paid_amount) > 0 && (
        <Pair label={t('mobile.misc4.qb.s_paid')} value={money(vendor.paid_amount)} />
      )}
      <Button
        look="soft"
        label={`${t('mobile.misc4.qb.s_po')} ${vendor.po_doc_no || vendor.po_id}`}
        onPress={() => router.navigate({ pathname: '/manage/purchasing/orders/[id]', params: { id: vendor.po_id } })}
      />
      {payable_id && (
        <>
          {debt ? (
            <Button
              look="soft"
              label={`${t('mobile.misc4.qb.s_payable')} ${money(vendor.payable_amount)}`}
              onPress={debt}
            />
          ) : (
            <Pair label={t('mobile.misc4.qb.s_payable')} value={money(vendor.payable_amount)} />
          )}
          <Pill label={codeText('mobile.misc4.qb.status_', status)} tone={status === 'paid' ? 'green' : 'orange'} />
        </>
      )}
    </Panel>
  );
}
