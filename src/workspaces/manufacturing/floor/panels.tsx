import { type Dispatch, type SetStateAction, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useSyncStore } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { dmy } from '@/ui/days';
import { Across, Field, FieldLabel } from '@/ui/form';
import { serverQty, uom } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { QtyField } from '@/ui/numberField';
import { dotted, num } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { useStrayCodes } from '@/ui/strayCodes';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useAllAdded, useUnadded } from '@/ui/unadded';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import type { FloorState } from '../floorActions';
import { leftOf } from '../order/operationRules';
import type { FloorAction } from '../shopfloor';
import { expiryFrom } from '../texts';
import { fetchProductProfile } from '../traces';
import type { WorkOrder } from '../workOrders';
import { useMinutes } from './clock';
import { ReasonChoice } from './reasons';
import {
  type FinishForm,
  finishFault,
  finishOf,
  isCorrected,
  isOtherTime,
  isWholeLot,
  LOT,
  mayRecord,
  RECORD,
  type RecordForm,
  recordOf,
} from './rules';

/** `form` is what was filled in: unchanged, it is the same action however often it is pressed. True when it is done. */
export type Act = (action: FloorAction, form: object, told?: string) => Promise<boolean>;
export type PanelProps = { state: FloorState; busy: boolean; act: Act; onClose: () => void };
/** Why something is not sent at all. */
export type Refuse = (why: string) => void;

const MINUTES = 10_000; // between two looks at the clock

/** Why the operation stands still. */
export function PausePanel({ busy, act, onClose }: PanelProps) {
  const { t } = useTranslation();
  const [form, setForm] = useState({ reason: null as string | null, note: '' });
  const pause = async () => {
    const body = { downtime_reason_id: form.reason, note: form.note.trim() || null };
    if (await act({ action: 'pause', body }, form)) onClose();
  };
  return (
    <Panel title={t('mobile.mfg2.floor.downtime_title')} edge={TINT.red.fg} gap={12}>
      <ReasonChoice kind="downtime" value={form.reason} onChange={(reason) => setForm({ ...form, reason })} />
      <Field
        accessibilityLabel={t('mobile.mfg2.floor.note_optional')}
        placeholder={t('mobile.mfg2.floor.note_optional')}
        value={form.note}
        onChangeText={(note) => setForm({ ...form, note })}
      />
      <Across>
        <Button size="l" look="soft" tone="grey" label={t('common.cancel')} onPress={onClose} />
        <Button
          size="l"
          tone="red"
          label={t('mobile.mfg2.floor.downtime_confirm')}
          busy={busy}
          disabled={!form.reason}
          onPress={pause}
        />
      </Across>
    </Panel>
  );
}

type ScrapProps = { value: string | null; onChange: (reason: string) => void };
const ScrapReason = (props: ScrapProps) => {
  const { t } = useTranslation();
  return (
    <>
      <FieldLabel>{t('mobile.mfg2.floor.scrap_reason')}</FieldLabel>
      <ReasonChoice kind="scrap" {...props} />
    </>
  );
};

/** Of a panel whose figures outlast it: a colleague may finish the operation meanwhile. */
export type Typed<T> = { form: T; setForm: Dispatch<SetStateAction<T>> };

type FinishProps = PanelProps & Typed<FinishForm> & { steps: readonly WorkOrder[]; last: boolean; refuse: Refuse };
/** What comes on top at the end, how long it took, and the batch of the finished goods. */
export function FinishPanel({ state, steps, last, form, setForm, busy, act, refuse, onClose }: FinishProps) {
  const { t } = useTranslation();
  const { wo } = state;
  const online = useSyncStore((sync) => sync.online);
  const elapsed = useMinutes(state, MINUTES);
  const profile = useFresh(last ? () => fetchProductProfile(wo.product_id) : null, { focus: false });
  const set = (change: Partial<FinishForm>) => setForm((now) => ({ ...now, ...change }));
  const left = leftOf(wo, steps, form.scrap);
  const keepsUntil = dmy(expiryFrom(profile.data?.shelf_life_days, useBusinessToday()));
  const needsNetwork = !online && wo.finish_moves_stock === true;
  const allAdded = useAllAdded(refuse);
  const finish = async () => {
    const now = { left, elapsed, last, keepsUntil };
    const fault = finishFault(form, now);
    if (fault) return refuse(t(fault.key));
    if (!allAdded()) return;
    if (await act({ action: 'finish', body: finishOf(form, now) }, form)) onClose();
  };
  return (
    <Panel title={t('mobile.mfg2.floor.finish_title')} edge={TINT.blue.fg} gap={12}>
      <Text style={kit.muted}>
        {t('mobile.mfg2.floor.finish_hint', { done: serverQty(wo.done_qty), uom: uom(wo.uom) })}
      </Text>
      <Across>
        <QtyField
          style={LARGE}
          label={t('mobile.mfg2.floor.add_good')}
          value={form.good ?? String(left)}
          onChange={(good) => set({ good })}
        />
        <QtyField
          style={LARGE}
          label={t('mobile.mfg2.floor.add_scrap')}
          value={form.scrap}
          onChange={(scrap) => set({ scrap })}
        />
      </Across>
      {num(form.scrap) > 0 && <ScrapReason value={form.reason} onChange={(reason) => set({ reason })} />}
      <QtyField
        label={t('mobile.mfg2.floor.actual_minutes')}
        placeholder={t('mobile.mfg2.floor.actual_minutes_ph', { min: String(Math.round(elapsed)) })}
        value={form.minutes}
        onChange={(minutes) => set({ minutes })}
      />
      {isOtherTime(form.minutes, elapsed) && (
        <Field
          required
          label={t('mobile.mfg2.floor3.time_reason')}
          value={form.why}
          onChangeText={(why) => set({ why })}
        />
      )}
      {needsNetwork && <Notice tone="orange" icon="wifi-off" text={t('mobile.mfg2.floor3.finish_online')} />}
      {last && (
        <>
          <Notice tone="blue" text={t('mobile.mfg2.floor.last_op_hint')} />
          <Field
            label={t('mobile.mfg2.floor.fg_lot')}
            selectTextOnFocus
            autoCapitalize="characters"
            value={form.lot}
            onChangeText={(lot) => set({ lot })}
          />
          <Field
            label={t('mobile.mfg2.floor.expiry')}
            placeholder={t('mobile.mfg2.date_ph')}
            keyboardType="numbers-and-punctuation"
            value={form.expiry ?? keepsUntil}
            onChangeText={(expiry) => set({ expiry })}
          />
        </>
      )}
      <Across>
        <Button size="l" look="soft" tone="grey" label={t('common.cancel')} onPress={onClose} />
        <Button
          size="l"
          tone="blue"
          label={t('mobile.mfg2.floor.finish_confirm')}
          busy={busy}
          disabled={needsNetwork}
          onPress={finish}
        />
      </Across>
    </Panel>
  );
}

type RecordProps = Pick<PanelProps, 'busy' | 'act'> & Typed<RecordForm>;
/** Quantities while the work goes on. */
export function RecordPanel({ form, setForm, busy, act }: RecordProps) {
  const { t } = useTranslation();
  const set = (change: Partial<RecordForm>) => setForm((now) => ({ ...now, ...change }));
  const save = async () => {
    const isDone = await act({ action: 'record', body: recordOf(form) }, form, t('mobile.mfg2.floor.recorded'));
    if (isDone) setForm({ ...RECORD });
  };
  return (
    <Panel title={t('mobile.mfg2.floor.record')} gap={12}>
      <Across>
        <QtyField
          style={LARGE}
          label={`+ ${t('mobile.mfg2.floor.good')}`}
          value={form.good}
          onChange={(good) => set({ good })}
        />
        <QtyField
          style={LARGE}
          label={`+ ${t('mobile.mfg2.floor.scrap')}`}
          value={form.scrap}
          onChange={(scrap) => set({ scrap })}
        />
      </Across>
      {num(form.scrap) > 0 && <ScrapReason value={form.reason} onChange={(reason) => set({ reason })} />}
      <Button
        size="l"
        tone="grey"
        label={t('mobile.mfg2.floor.save_qty')}
        busy={busy}
        disabled={!mayRecord(form)}
        onPress={save}
      />
    </Panel>
  );
}

/** Which batches of material were used. */
export function LotPanel({ state, busy, act, refuse }: Omit<PanelProps, 'onClose'> & { refuse: Refuse }) {
  const { t } = useTranslation();
  const [form, setForm] = useState(() => ({ ...LOT }));
  const newest = useRef(form); // a code that was scanned into the quantity comes right after its old text
  const set = (change: Partial<typeof LOT>) => {
    newest.current = { ...newest.current, ...change };
    setForm(newest.current);
  };
  useUnadded(t('mobile.mfg2.floor.lot_scan'), (form.lot + form.qty).trim() !== '');
  const products = new Map(
    state.wo.materials.flatMap(({ product_id: id, name }) => (id ? [[id, { id, label: name }]] : [])),
  );
  /** The next batch comes before this one, with its quantity, is added. */
  const tellLeft = () => {
    const [lot, qty] = [newest.current.lot.trim(), newest.current.qty.trim()];
    if (lot && qty) refuse(t('mobile.common.not_added', { where: lot }));
    return lot !== '' && qty !== '';
  };
  useStrayCodes(products.size > 0, (lot) => {
    if (lot !== newest.current.lot.trim() && !tellLeft()) set({ lot });
  });
  const type = (lot: string) => set(isCorrected(form.lot, lot) || !tellLeft() ? { lot } : { lot, qty: '' });
  const save = async () => {
    if (!isWholeLot(form)) return;
    const lots = [{ product_id: form.product, lot_no: form.lot.trim(), qty: dotted(form.qty) }];
    const isDone = await act({ action: 'record', body: { lots } }, form, t('mobile.mfg2.floor.lot_recorded'));
    if (isDone) set({ lot: '', qty: '' });
  };
  if (products.size === 0) {
    return (
      <Panel title={t('mobile.mfg2.floor.lot_scan')}>
        <Text style={kit.muted}>{t('mobile.mfg2.floor.no_materials')}</Text>
      </Panel>
    );
  }
  return (
    <Panel title={t('mobile.mfg2.floor.lot_scan')} gap={12}>
      <SelectField
        title={t('mobile.mfg2.floor.material')}
        captioned
        icon="package-variant-closed"
        placeholder={t('mobile.mfg2.floor.choose')}
        options={[...products.values()]}
        selectedId={form.product ?? undefined}
        onSelect={(product) => set({ product })}
      />
      <Across>
        <Field
          label={t('mobile.mfg2.floor.lot_no')}
          selectTextOnFocus
          placeholder={t('mobile.mfg2.floor.scan_placeholder')}
          autoCapitalize="characters"
          autoCorrect={false}
          returnKeyType="done"
          value={form.lot}
          onChangeText={type}
          onSubmitEditing={save}
        />
        <QtyField label={t('mobile.mfg2.floor.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
      </Across>
      <Button
        tone="grey"
        label={t('mobile.mfg2.floor.add_lot')}
        busy={busy}
        disabled={!isWholeLot(form)}
        onPress={save}
      />
    </Panel>
  );
}

const LARGE = { fontSize: 24, minHeight: 58 };
