import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { joined, money, NONE, serverQty, uom } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { QtyField } from '@/ui/numberField';
import { dotted, isBadQty, num, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { useProducts } from '@/workspaces/manufacturing/lists';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';
import { restErr } from '@/workspaces/restaurant/errors';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { createWaste, fetchWaste, WASTE_REASONS, type WasteEntry } from '@/workspaces/restaurant/stock';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const START = {
  ...{ product: null as string | null, qty: '', uom: 'g', notes: '' },
  reason: 'spoilage' as (typeof WASTE_REASONS)[number],
};
const reasonText = (reason: string) => codeText('mobile.rest2.waste.reason.', reason);

/** What was thrown away, and what that has cost. */
export default function RestaurantWaste() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const { rid } = place;
  const waste = useFresh(place.of(fetchWaste, []), { question: place.question(), errorText: restErr });
  const entry = useForm(null, () => START, START, { errorText: restErr });
  const { form, set, refuse, refusal } = entry;
  const records = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.pos'));
  const [saved, setSaved] = useState(false);
  const today = useToday();

  const record = async () => {
    setSaved(false);
    const { product, qty, reason } = form;
    if (!rid) return;
    if (!product) return refuse(t('mobile.rest2.waste.err_product'));
    if (isBadQty(qty)) return refuse(t('mobile.crm2.bad_number'));
    if (!(num(qty) > 0)) return refuse(t('mobile.rest2.waste.err_qty'));
    const body = {
      ...{ restaurant_id: rid, product_id: product, qty: dotted(qty), uom: form.uom.trim() || 'g' },
      ...{ reason, notes: form.notes.trim() || null },
    };
    await entry.act(
      'record',
      () => createWaste(body),
      () => {
        set({ product: null, qty: '', notes: '' });
        setSaved(true);
      },
    );
    await waste.reload();
  };
  const head = records && (
    <Locked on={entry.sending}>
      <Entry form={form} set={set} onRecord={record} busy={entry.busy !== null} disabled={!rid} />
    </Locked>
  );
  return (
    <ProductChoice codes>
      <KeyboardRoom style={kit.page}>
        <RestaurantPage
          record={{ ...waste, refusal, refuse }}
          notice={saved ? t('mobile.rest2.waste.saved') : null}
          onNoticeRead={() => setSaved(false)}
          head={head}
        >
          {(rows) => {
            const ofToday = rows.filter(({ business_date }) => business_date === today);
            const cost = money(sumMoney(ofToday.map(({ total_cost }) => total_cost)));
            return (
              <>
                <Pair
                  label={t('mobile.rest2.waste.recent')}
                  value={`${t('mobile.rest2.waste.today')}: ${cost}`}
                  bold="both"
                  color={colors.danger}
                />
                {rows.length === 0 && <Text style={kit.muted}>{t('mobile.rest2.waste.empty')}</Text>}
                {rows.map((row) => (
                  <Wasted key={row.id} row={row} />
                ))}
              </>
            );
          }}
        </RestaurantPage>
      </KeyboardRoom>
    </ProductChoice>
  );
}

type Form = typeof START;
type EntryProps = {
  form: Form;
  set: (change: Partial<Form>) => void;
  onRecord: () => Promise<unknown>;
  busy: boolean;
  disabled: boolean;
};

function Entry({ form, set, onRecord, busy, disabled }: EntryProps) {
  const { t } = useTranslation();
  const products = useProducts().data?.byId;
  const choose = (product: string | null) => {
    const unit = product && products?.get(product)?.unit;
    set(unit ? { product, uom: unit } : { product });
  };
  return (
    <Panel title={t('mobile.rest2.waste.new')} gap={12}>
      <ProductField required title={t('mobile.rest2.bo.product')} value={form.product} onChange={choose} />
      <QtyField required label={t('mobile.rest2.bo.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
      <Field
        label={t('mobile.rest2.bo.uom')}
        value={form.uom}
        onChangeText={(unit) => set({ uom: unit })}
        autoCapitalize="none"
      />
      <SelectField
        captioned
        title={t('mobile.rest2.waste.reason_label')}
        options={WASTE_REASONS.map((id) => ({ id, label: reasonText(id) }))}
        selectedId={form.reason}
        onSelect={(id) => set({ reason: WASTE_REASONS.find((reason) => reason === id) ?? form.reason })}
      />
      <Field label={t('mobile.rest2.bo.note')} value={form.notes} onChangeText={(notes) => set({ notes })} />
      <Button
        size="l"
        icon="delete-outline"
        label={t('mobile.rest2.waste.record')}
        onPress={onRecord}
        busy={busy}
        disabled={disabled}
      />
    </Panel>
  );
}

function Wasted({ row }: { row: WasteEntry }) {
  return (
    <ListRow
      icon="delete-outline"
      tint="red"
      title={row.product_name || NONE}
      subtitle={joined(`${serverQty(row.qty)} ${uom(row.uom)}`, reasonText(row.reason), row.business_date, row.notes)}
      subLines={4}
      value={money(row.total_cost)}
      valueColor={colors.danger}
    />
  );
}
