import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChoiceChips } from '@/ui/form';
import { money } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { TypedDateField } from '@/ui/typedDateField';
import { PAY_METHODS } from '@/workspaces/customers/receivables';
import type { PayDesk } from '@/workspaces/finance/receipts';
import type { SettlementDetail } from '../settlements';
import type { Shown } from './figures';
import { dueText, type SettleForm } from './form';

export type Warehouse = { id: string; name: string };
/** `retry` is there when they could not be read. */
type Loaded<T> = { rows: readonly T[]; retry?: () => Promise<void> };
export type Warehouses = Loaded<Warehouse>;
export type CardProps = {
  settlement: SettlementDetail;
  form: SettleForm;
  shown: Shown;
  editable: boolean;
  onChange: (change: Partial<SettleForm>) => void;
};

type PlaceProps = {
  title: string;
  warehouses: Warehouses;
  /** One chosen earlier stays to be seen though it is no longer offered. */
  known: Warehouse | null;
  value: string | null;
  onChange: (id: string | null) => void;
};
export function WarehouseField({ title, warehouses, known, value, onChange }: PlaceProps) {
  const { t } = useTranslation();
  const { rows } = warehouses;
  const more = known && !rows.some(({ id }) => id === known.id) ? [known] : [];
  return (
    <>
      <SelectField
        title={title}
        captioned
        required
        icon="warehouse"
        placeholder={t('cons.settle.extra_wh_pick')}
        options={[...rows, ...more].map(({ id, name }) => ({ id, label: name || '—' }))}
        selectedId={value ?? undefined}
        onSelect={onChange}
      />
      <Retry of={warehouses} />
    </>
  );
}
function Retry({ of: { rows, retry } }: { of: Loaded<unknown> }) {
  const { t } = useTranslation();
  if (!retry || rows.length > 0) return null;
  return <Button size="s" look="soft" icon="refresh" label={t('common.retry')} onPress={retry} />;
}
export const placeOf = (id: string | null, name: string | null): Warehouse | null =>
  id ? { id, name: name ?? '—' } : null;

export function PaymentCard(p: CardProps & { desks: Loaded<PayDesk>; warehouses: Warehouses }) {
  const { t } = useTranslation();
  const { settlement, form, shown, editable, onChange } = p;
  const owes = shown.rest > 0;
  const offered = p.desks.rows.filter(({ kind }) => (kind === 'bank') === (form.method !== 'cash'));
  const known = form.desk === settlement.cash_location_id ? placeOf(form.desk, settlement.cash_location_name) : null;
  const desks = known && !offered.some(({ id }) => id === known.id) ? [...offered, known] : offered;
  const auto = t('dist.count.desk_auto');
  const rest = (
    <Pair
      label={t('dist.count.remaining')}
      value={money(shown.rest)}
      bold="both"
      color={owes ? colors.primary : undefined}
    />
  );
  const methodText = (method: string) => codeText('dist.method.', method);
  if (!editable) {
    return (
      <Panel>
        <Pair label={t('dist.count.paid_now')} value={money(shown.paid)} bold="both" />
        {shown.paid > 0 && (
          <>
            <Pair
              label={t('dist.count.method')}
              value={settlement.paid_method ? methodText(settlement.paid_method) : '—'}
              none="hide"
            />
            <Pair label={t('dist.count.desk')} value={settlement.cash_location_name ?? auto} none="hide" />
          </>
        )}
        {rest}
        {settlement.due_date && (
          <Pair label={t('dist.count.due_date')} value={dueText(settlement.due_date)} none="hide" />
        )}
        {settlement.expected_method && (
          <Pair label={t('dist.count.expected_method')} value={methodText(settlement.expected_method)} none="hide" />
        )}
        {shown.returned > 0 && (
          <Pair label={t('dist.count.return_wh')} value={settlement.return_location_name ?? '—'} none="hide" />
        )}
      </Panel>
    );
  }
  return (
    <Panel>
      <MoneyField
        label={t('dist.count.paid_now')}
        value={form.paid}
        onChange={(paid) => onChange({ paid })}
        placeholder="0.00"
      />
      <Button
        size="s"
        look="soft"
        label={t('dist.count.paid_all')}
        onPress={() => onChange({ paid: shown.billed.toFixed(2) })}
      />
      <ChoiceChips
        options={PAY_METHODS}
        selected={form.method}
        labelOf={methodText}
        onSelect={(method) => onChange({ method, desk: null })}
      />
      <SelectField
        title={t('dist.count.desk')}
        captioned
        icon="cash-register"
        placeholder="—"
        options={[
          ...(form.method === 'cash' ? [{ id: null, label: auto }] : []),
          ...desks.map(({ id, name }) => ({ id, label: name })),
        ]}
        selectedId={form.desk}
        onSelect={(desk) => onChange({ desk })}
      />
      <Retry of={p.desks} />
      {rest}
      <TypedDateField
        label={t('dist.count.due_date')}
        required={owes}
        value={form.due}
        onChange={(due) => onChange({ due })}
        invalidText={t('mobile.dist.due_required')}
      />
      <ChoiceChips
        label={t('dist.count.expected_method')}
        required={owes}
        options={PAY_METHODS}
        selected={form.expected ?? undefined}
        labelOf={methodText}
        onSelect={(expected) => onChange({ expected })}
      />
      {shown.returned > 0 && (
        <WarehouseField
          title={t('dist.count.return_wh')}
          warehouses={p.warehouses}
          known={placeOf(settlement.return_location_id, settlement.return_location_name)}
          value={form.returnTo}
          onChange={(returnTo) => onChange({ returnTo })}
        />
      )}
      <Text style={kit.muted}>{t('dist.count.payment_hint')}</Text>
    </Panel>
  );
}
