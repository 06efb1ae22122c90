import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSyncStore } from '@/core/syncStore';
import { codeText } from '@/i18n/codeText';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { DocDateField } from '@/ui/docDate';
import { ErrorLine } from '@/ui/errorLine';
import { ChoiceChips, Field } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useBusinessToday, useToday } from '@/ui/useDay';
import { Sending } from '@/ui/working';
import { amountsOf } from '@/workspaces/sales/orderAmounts';
import { orderSkipsApproval } from '../order/rules';
import { PricedLine } from '../pricedLine';
import { DeliveryDateField } from './deliveryDateField';
import { Progress } from './progress';
import { basePrice, deliveryDay, untouchedLines } from './rules';
import type { PreOrder } from './usePreOrder';

type Props = {
  order: PreOrder;
  /** An order that is changed; without it a new one is made. */
  edits: boolean;
  busy: string | null;
  error: string | null;
  onBack: () => void;
  onSend: (asDraft: boolean) => unknown;
};

const TERMS = ['credit', 'cash'];

/** The order once more before it goes out, with its terms and dates. */
export function ReviewStep({ order, edits, busy, error, onBack, onSend }: Props) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const online = useSyncStore((s) => s.online);
  const businessDay = useBusinessToday();
  const today = useToday();
  const { draft, change, lines, prices, mayOverride, settings, total, start } = order;
  const warehouse = order.warehouses.find(({ id }) => id === draft.warehouse)?.name;
  const ownTerms = start?.order.payment_terms;
  const terms = edits && ownTerms && !TERMS.includes(ownTerms) ? [...TERMS, ownTerms] : TERMS;
  const termLabel = (code: string) =>
    code === 'credit' || code === 'cash' ? t(`mobile.field.term_${code}`) : codeText('mobile.sales2.terms_', code);
  const skips = settings !== null && orderSkipsApproval(settings, total * draft.rate);
  const kept = edits && start ? untouchedLines(start.order, draft) : 0;
  return (
    <KeyboardRoom sink={Math.max(bottom - 10, 0)} style={kit.fill}>
      <Sending value={busy !== null}>
        <ListFrame
          items={lines}
          keyOf={({ product }) => product.id}
          row={({ product, qty, price, discount }) => (
            <PricedLine
              id={product.id}
              name={product.name_az}
              unit={product.unit}
              qty={qty}
              price={price}
              discount={discount}
              basePrice={basePrice(draft, product, prices)}
              typed={draft.prices[product.id]}
              customerPrice={prices[product.id]}
              currency={draft.currency}
              rate={draft.rate}
              onPrice={mayOverride ? order.setPrice : undefined}
            />
          )}
          head={
            <>
              <Progress step={2} />
              <Panel>
                <Text style={kit.heading}>{order.name}</Text>
                <Text style={kit.muted}>
                  {joined(
                    order.debt !== null && `${t('mobile.field.current_debt')}: ${money(order.debt)}`,
                    warehouse && `${t('custpage.ret.warehouse')}: ${warehouse}`,
                    order.priceList && t('mobile.prices.list_is', { name: order.priceList }),
                  )}
                </Text>
              </Panel>
              <SectionLabel>{t('mobile.mgmt.items_count', { count: lines.length })}</SectionLabel>
            </>
          }
          foot={
            <>
              <Panel>
                <Pair
                  label={t('mobile.field.total')}
                  value={amountsOf({ currency_code: draft.currency })(total)}
                  bold="both"
                />
              </Panel>
              {kept > 0 && <Text style={kit.muted}>{t('mobile.field.order_edit_kept', { count: kept })}</Text>}
              <SectionLabel>{t('mobile.field.pay_term')}</SectionLabel>
              <ChoiceChips
                options={terms}
                selected={draft.terms}
                onSelect={(one) => change({ terms: one })}
                labelOf={termLabel}
              />
              <DocDateField doc="sales_order" value={draft.entryDate} onChange={(entryDate) => change({ entryDate })} />
              <DeliveryDateField
                from={draft.entryDate || businessDay}
                value={deliveryDay(draft, today, edits ? start?.order.delivery_date : null)}
                onChange={(deliveryDate) => change({ deliveryDate })}
              />
              <Field
                multiline
                label={t('mobile.field.note')}
                value={draft.notes}
                onChangeText={(notes) => change({ notes })}
              />
              {!edits && (
                <Notice
                  tone="blue"
                  icon="information-outline"
                  text={t(skips ? 'mobile.field.order_info_instant' : 'mobile.field.order_info')}
                />
              )}
              {edits && !online && (
                <Notice tone="orange" icon="cloud-off-outline" text={t('mobile.field.order_offline_hint')} />
              )}
            </>
          }
        />
      </Sending>
      <View style={[kit.foot, { paddingBottom: Math.max(bottom, 16) }]}>
        {error && <ErrorLine text={error} />}
        <View style={s.buttons}>
          <Button
            size="l"
            look="soft"
            icon="chevron-left"
            label={t('mobile.field.cr_back')}
            onPress={onBack}
            style={[s.side, s.back]}
          />
          {!edits && (
            <Button
              size="l"
              look="soft"
              label={t('mobile.dist.draft_btn')}
              busy={busy === 'draft'}
              onPress={async () => onSend(true)}
              style={s.side}
            />
          )}
          <Button
            size="l"
            label={t(edits ? 'common.save' : skips ? 'mobile.field.order_create' : 'mobile.field.send_approval')}
            busy={busy === 'send'}
            disabled={edits && !start}
            onPress={async () => onSend(false)}
            style={s.main}
          />
        </View>
      </View>
    </KeyboardRoom>
  );
}

const s = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 }, // a narrow phone has no room for three
  side: { flexGrow: 1, flexBasis: 80, paddingHorizontal: 8 },
  back: { flexBasis: 96 },
  main: { flexGrow: 2, flexBasis: 136 },
});
