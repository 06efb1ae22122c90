import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { dmy } from '@/ui/days';
import { Across, ChoiceChips, Field } from '@/ui/form';
import { fmtDateTime, joined, money, parseDmy, serverQty, unbroken } from '@/ui/format';
import { ListField, orNone } from '@/ui/listField';
import { DigitField, QtyField } from '@/ui/numberField';
import { dotted, isBadQty, num } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, toneOf } from '@/ui/theme';
import { useAllAdded } from '@/ui/unadded';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { unitText } from '../bom/units';
import { fetchOperators } from '../shopfloor';
import { expiryFrom, WO_TONE, woStatusText } from '../texts';
import { fetchProductProfile } from '../traces';
import { correctWorkOrder, finishOperation, type WorkOrder } from '../workOrders';
import type { BlockProps } from './actions';
import { LotFields } from './lotFields';
import { FINISH, type FinishForm, finishOf, isBadFinish, isLast, isLeft, isNext, leftOf } from './operationRules';
import { isWorking, SCRAP_REASONS } from './rules';

const CORRECTION = { minutes: '', good: '', scrap: '', reason: '' };
type Props = BlockProps & { step: WorkOrder };
type PanelProps<F> = Props & { form: F; set: (change: Partial<F>) => void; onDone: () => void };

/** An operation of an order, with what the office may do about it. */
export function Operation(props: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { order, step } = props;
  const claims = useAuthStore((session) => session.claims);
  const [panel, openPanel] = useState<'finish' | 'correct' | null>(null);
  const [finish, setFinish] = useState(FINISH);
  const [correction, setCorrection] = useState(CORRECTION);
  const finishes =
    isWorking(order) &&
    isNext(step, order.operations) &&
    hasPerm(claims, 'manufacturing.shopfloor', 'production_order.issue', 'production_order.receive');
  const corrects =
    step.status === 'done' &&
    !['closed', 'cancelled'].includes(order.status) &&
    hasPerm(claims, 'production_order.close');
  const kind = finishes ? 'finish' : 'correct';
  const isPanelOpen = panel === kind;
  const toggle = () => {
    openPanel(isPanelOpen ? null : kind);
    if (!finish.good?.trim()) setFinish({ ...finish, good: null });
  };
  return (
    <View style={[kit.divided, { gap: 6, paddingVertical: 10 }]}>
      <Facts step={step} unit={unitText(order.uom)} />
      {(finishes || corrects) && (
        <Button
          look="soft"
          tone={finishes && !isPanelOpen ? 'green' : 'grey'}
          label={t(isPanelOpen ? 'common.cancel' : `mobile.mfg2.ord.ops.${kind}`)}
          onPress={toggle}
        />
      )}
      {isWorking(order) && isLeft(step) && hasPerm(claims, 'manufacturing.shopfloor') && (
        <Button
          look="soft"
          tone="blue"
          icon="factory"
          leads
          label={t('mobile.mfg2.ord.ops.open_floor')}
          onPress={() => router.navigate({ pathname: '/manufacturing/shopfloor/[woId]', params: { woId: step.id } })}
        />
      )}
      {isPanelOpen && finishes && (
        <Finishing
          {...props}
          form={finish}
          set={(change) => setFinish((now) => ({ ...now, ...change }))}
          onDone={() => {
            openPanel(null);
            setFinish(({ reason, operator, expiry }) => ({ ...FINISH, reason, operator, expiry }));
          }}
        />
      )}
      {isPanelOpen && corrects && (
        <Correcting
          {...props}
          form={correction}
          set={(change) => setCorrection((now) => ({ ...now, ...change }))}
          onDone={() => {
            openPanel(null);
            setCorrection(CORRECTION);
          }}
        />
      )}
    </View>
  );
}

function Facts({ step, unit }: { step: WorkOrder; unit: string }) {
  const { t } = useTranslation();
  const { planned_minutes, work_min, downtime_min, planned_start, actual_start } = step;
  const some = (label: string, n: WorkOrder['downtime_min']) => Number(n) > 0 && `${label} ${serverQty(n)}`;
  const isSlow = Number(planned_minutes) > 0 && Number(work_min) > Number(planned_minutes);
  const cost = (actual: WorkOrder['labor_cost'], planned: WorkOrder['labor_cost']) =>
    money((step.status === 'done' || Number(actual) > 0 ? actual : planned) ?? 0);
  return (
    <>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{`${step.seq}. ${step.name}`}</Text>
        <Pill label={woStatusText(step.status)} tone={toneOf(WO_TONE, step.status)} />
      </View>
      <Text style={kit.muted}>
        {joined(
          step.work_center_name,
          `${serverQty(step.done_qty)} / ${serverQty(step.planned_qty)} ${unit}`,
          some(t('mobile.mfg2.ord.ops.scrap_qty'), step.scrap_qty),
          step.operator_name,
        )}
      </Text>
      <Text style={[kit.muted, isSlow && { color: colors.danger }]}>
        {joined(
          `${t('mobile.mfg2.ord.ops.planned_min')} ${serverQty(planned_minutes)}`,
          some(t('mobile.mfg2.ord.ops.actual_min'), work_min),
          some(t('mobile.mfg2.ord.ops.downtime_min'), downtime_min),
        )}
      </Text>
      <Text style={kit.muted}>
        {planned_start
          ? `${t('mobile.mfg2.ord.ops.planned_window')}: ${fmtDateTime(planned_start)} – ${fmtDateTime(step.planned_end)}`
          : t('mobile.mfg2.ord.ops.not_planned')}
      </Text>
      {actual_start && (
        <Text style={kit.muted}>
          {`${t('mobile.mfg2.ord.ops.actual_window')}: ${fmtDateTime(actual_start)} – ${step.actual_end ? fmtDateTime(step.actual_end) : '…'}`}
        </Text>
      )}
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${t('mobile.mfg2.ord.ops.labor_cost')} ${cost(step.labor_cost, step.planned_labor_cost)}`,
            `${t('mobile.mfg2.ord.ops.machine_cost')} ${cost(step.machine_cost, step.planned_machine_cost)}`,
          ),
        )}
      </Text>
    </>
  );
}

function Finishing({ order, step, busy, act, refuse, form, set, onDone }: PanelProps<FinishForm>) {
  const { t } = useTranslation();
  const operators = useFresh(orNone(fetchOperators), { focus: false });
  const profile = useFresh(() => fetchProductProfile(order.product_id), { focus: false });
  const left = leftOf(step, order.operations, form.scrap);
  const last = isLast(step, order.operations);
  const keepsUntil = expiryFrom(profile.data?.shelf_life_days, useBusinessToday());
  const expiry = form.expiry ?? dmy(keepsUntil);
  const name = `finish ${step.id}`;
  const allAdded = useAllAdded(refuse);
  const finish = async () => {
    if (isBadFinish(form)) return refuse(t('mobile.mfg2.errors.bad_qty'));
    const day = expiry.trim() ? parseDmy(expiry) : '';
    if (last && day === null) return refuse(t('mobile.mfg2.bad_date'));
    if (last && !allAdded()) return;
    const body = finishOf(form, left, last ? { expiry: day ?? '' } : null);
    await act(name, ({ id }) => finishOperation(id, step, body), onDone);
  };
  const me = { id: null, label: t('mobile.mfg2.ord.ops.operator_me') };
  return (
    <>
      <Text style={kit.strong}>{t('mobile.mfg2.ord.ops.finish_title', { seq: step.seq, name: step.name })}</Text>
      {(Number(step.done_qty) > 0 || Number(step.scrap_qty) > 0) && (
        <Text style={kit.text}>
          {t('mobile.mfg2.floor.finish_hint', { done: serverQty(step.done_qty), uom: unitText(order.uom) })}
        </Text>
      )}
      <Across>
        <QtyField
          label={`${t('mobile.mfg2.ord.ops.good_qty')} (${unitText(order.uom)})`}
          placeholder={serverQty(left)}
          value={form.good ?? String(left)}
          onChange={(good) => set({ good })}
        />
        <QtyField label={t('mobile.mfg2.ord.ops.scrap_qty')} value={form.scrap} onChange={(scrap) => set({ scrap })} />
      </Across>
      <DigitField
        label={t('mobile.mfg2.ord.ops.actual_minutes')}
        placeholder={serverQty(step.planned_minutes)}
        value={form.minutes}
        onChange={(minutes) => set({ minutes })}
      />
      {num(form.scrap) > 0 && (
        <ChoiceChips
          label={t('mobile.mfg2.po.scrap_reason')}
          options={SCRAP_REASONS}
          selected={form.reason ?? undefined}
          onSelect={(reason) => set({ reason })}
          labelOf={(reason) => codeText('mobile.mfg2.scrapreason.', reason)}
        />
      )}
      <ListField
        list={operators}
        captioned
        icon="account-hard-hat"
        title={t('mobile.mfg2.ord.ops.operator')}
        options={[me, ...(operators.data ?? []).map((one) => ({ id: one.user_id, label: one.name }))]}
        selectedId={form.operator?.user_id ?? null}
        onSelect={(id) => set({ operator: operators.data?.find((one) => one.user_id === id) ?? null })}
      />
      {last && <LotFields lot={form.lot} expiry={expiry} set={set} />}
      <Button tone="green" label={t('mobile.mfg2.ord.ops.finish_save')} busy={busy === name} onPress={finish} />
      <Text style={kit.muted}>
        {t('mobile.mfg2.ord.ops.minutes_hint')}
        {last && ` ${t('mobile.mfg2.ord.ops.last_op_hint')}`}
      </Text>
    </>
  );
}

function Correcting({ step, busy, act, refuse, form, set, onDone }: PanelProps<typeof CORRECTION>) {
  const { t } = useTranslation();
  const name = `correct ${step.id}`;
  const save = async () => {
    const { minutes, good, scrap, reason } = form;
    if ([minutes, good, scrap].some(isBadQty)) return refuse(t('mobile.mfg2.errors.bad_qty'));
    const body = {
      minutes: dotted(minutes) || null,
      qty_good: dotted(good) || null,
      qty_scrap: dotted(scrap) || null,
      reason: reason.trim(),
    };
    await act(name, ({ id }) => correctWorkOrder(id, step.id, body), onDone);
  };
  return (
    <>
      <Text style={kit.strong}>{t('mobile.mfg2.ord.ops.correct_title', { seq: step.seq, name: step.name })}</Text>
      <Across>
        <QtyField
          label={t('mobile.mfg2.ord.ops.good_qty')}
          placeholder={serverQty(step.done_qty)}
          value={form.good}
          onChange={(good) => set({ good })}
        />
        <QtyField
          label={t('mobile.mfg2.ord.ops.scrap_qty')}
          placeholder={serverQty(step.scrap_qty)}
          value={form.scrap}
          onChange={(scrap) => set({ scrap })}
        />
      </Across>
      <DigitField
        label={t('mobile.mfg2.ord.ops.actual_minutes')}
        placeholder={serverQty(step.work_min)}
        value={form.minutes}
        onChange={(minutes) => set({ minutes })}
      />
      <Field
        required
        label={t('mobile.mfg2.ord.ops.correct_reason')}
        value={form.reason}
        onChangeText={(reason) => set({ reason })}
      />
      <Button
        label={t('mobile.mfg2.ord.ops.correct_save')}
        busy={busy === name}
        disabled={form.reason.trim().length < 3}
        onPress={save}
      />
      <Text style={kit.muted}>{t('mobile.mfg2.ord.ops.correct_hint')}</Text>
    </>
  );
}
