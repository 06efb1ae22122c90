import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { KV } from '@/ui/cards';
import { ChoiceChips, FieldLabel, ToggleRow } from '@/ui/form';
import { fmtDateTime, money, qty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { Pill, SectionLabel } from '@/ui/rows';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { TypedDateField } from '@/ui/typedDateField';
import type { PayDesk } from '../../finance/receipts';
import { PAY_METHODS, type SettlementDetail } from '../settlements';
import type { Shown } from './figures';
import { dueText, type SettleForm } from './form';
import { StepRow } from './lineCard';
import { draftOf, type Mode, refillOf, split } from './lines';

export type Warehouse = { id: string; name: string };
type Props = {
  settlement: SettlementDetail;
  form: SettleForm;
  shown: Shown;
  editable: boolean;
  locked: boolean;
  onChange: (change: Partial<SettleForm>) => void;
};

const useUnits = () => {
  const { t } = useTranslation();
  return (n: number) => t('mobile.dist.units', { count: n, qty: qty(n) });
};

type PlaceProps = {
  title: string;
  warehouses: readonly Warehouse[];
  /** One chosen earlier stays to be seen though it is no longer offered. */
  known: Warehouse | null;
  value: string | null;
  onChange: (id: string | null) => void;
  disabled: boolean;
};
function WarehouseField({ title, warehouses, known, value, onChange, disabled }: PlaceProps) {
  const { t } = useTranslation();
  const more = known && !warehouses.some(({ id }) => id === known.id) ? [known] : [];
  return (
    <SelectField
      title={title}
      captioned
      required
      icon="warehouse"
      placeholder={t('cons.settle.extra_wh_pick')}
      options={[...warehouses, ...more].map(({ id, name }) => ({ id, label: name || '—' }))}
      selectedId={value ?? undefined}
      onSelect={onChange}
      disabled={disabled}
    />
  );
}
const placeOf = (id: string | null, name: string | null): Warehouse | null => (id ? { id, name: name ?? '—' } : null);

export function PaymentCard(p: Props & { desks: readonly PayDesk[]; warehouses: readonly Warehouse[] }) {
  const { t } = useTranslation();
  const { settlement, form, shown, editable, locked, onChange } = p;
  const owes = shown.rest > 0;
  const desks = p.desks.filter(({ kind }) => (kind === 'bank') === (form.method !== 'cash'));
  const auto = t('dist.count.desk_auto');
  const rest = (
    <KV label={t('dist.count.remaining')} value={money(shown.rest)} strong color={owes ? colors.primary : undefined} />
  );
  const methodText = (method: string) => codeText('dist.method.', method);
  if (!editable) {
    return (
      <Panel>
        <KV label={t('dist.count.paid_now')} value={money(shown.paid)} strong />
        {shown.paid > 0 && (
          <>
            <KV
              label={t('dist.count.method')}
              value={settlement.paid_method ? methodText(settlement.paid_method) : '—'}
            />
            <KV label={t('dist.count.desk')} value={settlement.cash_location_name ?? auto} />
          </>
        )}
        {rest}
        {settlement.due_date && <KV label={t('dist.count.due_date')} value={dueText(settlement.due_date)} />}
        {settlement.expected_method && (
          <KV label={t('dist.count.expected_method')} value={methodText(settlement.expected_method)} />
        )}
        {shown.returned > 0 && <KV label={t('dist.count.return_wh')} value={settlement.return_location_name ?? '—'} />}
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
        editable={!locked}
      />
      <Button
        size="s"
        look="soft"
        label={t('dist.count.paid_all')}
        disabled={locked}
        onPress={() => onChange({ paid: shown.billed.toFixed(2) })}
      />
      <ChoiceChips
        options={PAY_METHODS}
        selected={form.method}
        labelOf={methodText}
        onSelect={(method) => onChange({ method, desk: null })}
        disabled={locked}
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
        disabled={locked}
      />
      {rest}
      <TypedDateField
        key={settlement.due_date ?? ''}
        label={t('dist.count.due_date')}
        required={owes}
        value={form.due}
        onChange={(due) => onChange({ due })}
        invalidText={t('mobile.dist.due_required')}
        disabled={locked}
      />
      <FieldLabel required={owes}>{t('dist.count.expected_method')}</FieldLabel>
      <ChoiceChips
        options={PAY_METHODS}
        selected={form.expected ?? undefined}
        labelOf={methodText}
        onSelect={(expected) => onChange({ expected })}
        disabled={locked}
      />
      {shown.returned > 0 && (
        <WarehouseField
          title={t('dist.count.return_wh')}
          warehouses={p.warehouses}
          known={placeOf(settlement.return_location_id, settlement.return_location_name)}
          value={form.returnTo}
          onChange={(returnTo) => onChange({ returnTo })}
          disabled={locked}
        />
      )}
      <Text style={kit.muted}>{t('dist.count.payment_hint')}</Text>
    </Panel>
  );
}

export function RefillCard(p: Props & { mode: Mode; warehouses: readonly Warehouse[] }) {
  const { t } = useTranslation();
  const units = useUnits();
  const { settlement, form, shown, editable, locked, mode, onChange } = p;
  const { refill_locked = false, extra_placement_no: sent } = settlement;
  const on = form.refills || refill_locked;
  const rows = settlement.lines.flatMap((line) => {
    const draft = form.drafts[line.id] ?? draftOf(line);
    const sold = editable ? split(line, draft, mode).sold : numberOf(line.sold_qty);
    const refill = editable ? refillOf(draft, sold, { refill_locked, refills: on }) : numberOf(line.extra_qty);
    return editable || refill > 0 ? [{ line, draft, sold, refill }] : [];
  });
  if (!editable && shown.refilled <= 0 && !sent) return null;
  return (
    <>
      <SectionLabel>{t('mobile.dist.refill_title')}</SectionLabel>
      <Panel edge={on && shown.refilled > 0 ? colors.primary : undefined}>
        {editable && (
          <ToggleRow
            title={t('dist.refill.tick')}
            subtitle={refill_locked ? t('mobile.dist.refill_locked') : undefined}
            value={on}
            onChange={(refills) => onChange({ refills })}
            disabled={refill_locked || locked}
          />
        )}
        {(editable ? on : shown.refilled > 0) &&
          rows.map(({ line, draft, sold, refill }) => (
            <StepRow
              key={line.id}
              label={line.product_name || '—'}
              sub={t(refill_locked ? 'mobile.dist.refill_line_locked' : 'mobile.dist.refill_line', { sold: qty(sold) })}
            >
              {editable && !refill_locked ? (
                <View pointerEvents={locked ? 'none' : 'auto'}>
                  <Stepper
                    name={`${t('mobile.dist.refill_title')}: ${line.product_name ?? ''}`}
                    value={draft.extra === '' ? qty(sold) : draft.extra.trim()}
                    placeholder="0"
                    onChange={(text) =>
                      onChange({ drafts: { ...form.drafts, [line.id]: { ...draft, extra: text || ' ' } } })
                    }
                  />
                </View>
              ) : (
                <Text style={kit.amount}>{qty(refill)}</Text>
              )}
            </StepRow>
          ))}
        {shown.refilled > 0 && (
          <KV
            label={t('mobile.dist.refill_new')}
            value={`${units(shown.refilled)} · ${money(shown.refillValue)}`}
            strong
            color={colors.primary}
          />
        )}
        {editable && on && shown.refilled > 0 && (
          <WarehouseField
            title={t('cons.settle.extra_wh')}
            warehouses={p.warehouses}
            known={placeOf(settlement.extra_source_location_id, settlement.extra_source_location_name)}
            value={form.source}
            onChange={(source) => onChange({ source })}
            disabled={locked}
          />
        )}
        {!editable && shown.refilled > 0 && settlement.extra_source_location_name && (
          <KV label={t('cons.settle.extra_wh')} value={settlement.extra_source_location_name} />
        )}
        {editable && on && <Text style={kit.muted}>{t('mobile.dist.refill_note')}</Text>}
        {sent && (
          <Text style={kit.text}>
            {`${t('dist.refill.doc', { no: sent })} · ${codeText('dist.place_status.', settlement.extra_placement_status ?? 'posted')}`}
          </Text>
        )}
        {settlement.refill_warning && (
          <Text style={{ color: colors.warning }}>{t('dist.refill.cut', { items: settlement.refill_warning })}</Text>
        )}
      </Panel>
    </>
  );
}

export function ResultCard({ settlement, shown, refills }: Pick<Props, 'settlement' | 'shown'> & { refills: boolean }) {
  const { t } = useTranslation();
  const units = useUnits();
  const { debt, credit_limit: limit } = shown;
  const after = debt + shown.rest;
  return (
    <>
      <SectionLabel>
        {settlement.approval_required === false ? t('dist.count.after_title') : t('mobile.dist.result_title')}
      </SectionLabel>
      <Panel>
        <KV label={t('mobile.dist.res_so')} value={money(shown.billed)} strong />
        <KV label={t('mobile.dist.res_paid')} value={money(shown.paid)} strong />
        <KV
          label={t('mobile.dist.res_debt')}
          value={`${money(debt)} → ${money(after)}`}
          strong
          color={after > debt ? colors.danger : undefined}
        />
        {shown.returned > 0 && <KV label={t('mobile.dist.res_returned')} value={units(shown.returned)} strong />}
        <KV
          label={t('mobile.dist.res_deposit')}
          value={`${qty(shown.before)} → ${units(shown.shelf)} · ${money(shown.shelfValue)}`}
          strong
        />
        {refills && shown.refilled > 0 && (
          <>
            <KV
              label={t('mobile.dist.res_after_refill')}
              value={`${qty(shown.shelf)} → ${units(shown.shelf + shown.refilled)} · ${money(shown.shelfValue + shown.refillValue)}`}
              strong
              color={colors.primary}
            />
            <Pill label={t('mobile.dist.transit_chip')} tone="blue" />
            <Text style={kit.muted}>{t('mobile.dist.transit_note')}</Text>
          </>
        )}
        {limit !== null && after > limit && (
          <Text style={{ color: colors.warning }}>{t('dist.count.over_credit', { limit: money(limit) })}</Text>
        )}
      </Panel>
    </>
  );
}

type BannerProps = {
  settlement: SettlementDetail;
  editable: boolean;
  printing: boolean;
  onPrint: () => Promise<unknown>;
};

/** How the settlement stands, and what it has made. */
export function StatusBanner({ settlement: s, editable, printing, onPrint }: BannerProps) {
  const { t } = useTranslation();
  if (s.status === 'pending_approval') {
    return <Notice tone="orange" icon="clock-outline" text={t('cons.settle.pending_note')} />;
  }
  if (s.status === 'rejected') {
    return <Notice tone="red" text={t('cons.settle.rejected_note', { reason: s.reject_reason || '—' })} />;
  }
  if (s.status === 'cancelled') {
    return <Notice tone="red" text={t('dist.count.cancelled_note', { reason: s.cancel_reason || '—' })} />;
  }
  if (s.status !== 'posted') {
    return editable && s.approval_required === false ? (
      <Notice tone="blue" text={t('dist.count.no_approval_note')} />
    ) : null;
  }
  const [paid, left] = [numberOf(s.paid_effective), numberOf(s.remaining)];
  const desk = s.cash_location_name ?? t('dist.count.desk_auto');
  const made = [
    s.sales_order_no && t('dist.count.doc_so', { no: s.sales_order_no }),
    s.return_transfer_no && t('dist.count.doc_return', { no: s.return_transfer_no }),
    paid > 0 && t('dist.count.doc_receipt', { amount: money(paid), desk }),
    left > 0 && t('dist.count.doc_debt', { amount: money(left), due: dueText(s.due_date) }),
    s.extra_placement_no && t('dist.refill.doc', { no: s.extra_placement_no }),
  ].filter((text) => typeof text === 'string' && text !== '');
  const title = t('mobile.dist.posted_title');
  return (
    <Notice tone="green" icon="check-circle-outline">
      <Text style={kit.strong}>{s.decided_at ? `${title} · ${fmtDateTime(s.decided_at)}` : title}</Text>
      {made.map((text) => (
        <Text key={String(text)} style={kit.text}>
          {text}
        </Text>
      ))}
      {s.sales_order_id && (
        <Button
          look="line"
          icon="printer-outline"
          label={t('mobile.dist.print_share')}
          busy={printing}
          onPress={onPrint}
        />
      )}
    </Notice>
  );
}
