import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { ToldError } from '@/core/sendOnce';
import { timeLimit } from '@/core/timeLimit';
import { Button } from '@/ui/button';
import { OneChip } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { fmtDateTime, money, moneyWhole } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { lacksNote, mismatch, newOpening, type Opening, openInput } from './shift/opening';
import { doOpenShift, loadLocations, useShiftStore } from './shiftStore';
import {
  type CashReason,
  fetchCarryOver,
  fetchLastClosedShift,
  OPENING_SOURCES,
  type OpeningSource,
  RECONCILE_IN_REASONS,
  RECONCILE_OUT_REASONS,
  type Shift,
  type ShiftOpenInput,
} from './shifts';
import { useZReport } from './zReport';

const QUICK = [0, 50, 100, 200];
const PATIENCE = 5000; // for the figure that is asked for once more
const once = { focus: false };

const expectedOf = (carried: { expected: Amount | null } | null) =>
  carried?.expected == null ? null : Number(carried.expected);
/** Whether it is the shift asked for, rather than one that the same person has open elsewhere. */
const isAsked = (shift: Shift, { location_id, opening_float }: ShiftOpenInput) =>
  shift.location_id === location_id && Number(shift.opening_float) === opening_float;

type PartProps = { opening: Opening; set: (change: Partial<Opening>) => void };

/** Stands in place of the till until a shift is open; `children` come first. */
export function OpenShiftPanel({ children }: { children?: ReactNode }) {
  const { t } = useTranslation();
  const locations = useFresh(loadLocations, once);
  const [chosen, setChosen] = useState<string | null>(null);
  const location = chosen ?? (locations.data?.length === 1 ? locations.data[0].id : null);
  const { data: carried, setData: setCarried } = useFresh(location ? () => fetchCarryOver(location) : null, {
    ...once,
    question: location ?? '',
  });
  const expected = expectedOf(carried);

  const [draft, setDraft] = useState<Omit<Opening, 'float'> & { float: string | null }>({ ...newOpening, float: null });
  const [held, setHeld] = useState<string | null>(null); // the figure may not change under the cursor
  const opening: Opening = { ...draft, float: draft.float ?? held ?? String(expected ?? 0) };
  const set = (change: Partial<Opening>) => setDraft({ ...draft, ...change });
  const { busy, error, setError, run } = useAction((e) => errorText(e, { none: 'mobile.mgmt.open_shift_failed' }));

  const open = () => {
    if (!location) {
      if (!locations.data) locations.reload(); // there may be a connection by now
      return setError(t('mobile.count.pick_location'));
    }
    if (isBadMoney(opening.float)) return setError(t('mobile.crm2.bad_number'));
    if (lacksNote(opening)) return setError(t('mobile.pos2.open.note_required'));
    return run('open', async () => {
      // Another shift may have ended here meanwhile, and the difference to an older one would be booked as cash. Nor is an
      // untouched 0 what the drawer holds, when the figure has yet to come.
      const asks = expected !== null || draft.float === null;
      const now = asks ? await timeLimit(PATIENCE, () => fetchCarryOver(location)).catch(() => null) : null;
      const left = expectedOf(now);
      if (now && left !== expected) {
        setCarried(now, location);
        const text = left === null ? 'mobile.common.changed' : 'mobile.pos2.open.carry_changed';
        throw new ToldError(t(text, { amount: money(left) }));
      }
      const input = openInput(location, opening, expected);
      const offline = await doOpenShift(input);
      if (offline) return tell(t('mobile.pos2.offline_shift_title'), t('mobile.pos2.offline_shift_opened'));
      const { shift } = useShiftStore.getState();
      if (shift && !isAsked(shift, input)) {
        const place = shift.location_name ?? locations.data?.find(({ id }) => id === shift.location_id)?.name ?? '—';
        const about = { place, float: money(shift.opening_float), at: fmtDateTime(shift.started_at) };
        tell(t('mobile.pos2.open.other_title'), t('mobile.pos2.open.other', about));
      }
    });
  };
  return (
    <FormScreen
      saveLabel={t('mobile.mgmt.open_shift')}
      onSave={open}
      saving={busy !== null}
      error={error ?? locations.error}
    >
      {children}
      <Head />
      {!locations.data && !locations.error && <PageState inline />}
      {locations.data && locations.data.length > 1 && (
        <FormSection icon="storefront-outline" title={t('mobile.purchasing.po_location')}>
          <SelectField
            title={t('mobile.purchasing.po_location')}
            placeholder={t('mobile.count.choose_location')}
            options={locations.data.map(({ id, name }) => ({ id, label: name }))}
            selectedId={location}
            onSelect={setChosen}
          />
        </FormSection>
      )}
      <Float opening={opening} set={set} expected={expected} hold={setHeld} />
      <Source opening={opening} set={set} />
    </FormScreen>
  );
}

function Head() {
  const { t } = useTranslation();
  const { data: last } = useFresh(fetchLastClosedShift, once);
  const { sharing, share } = useZReport();
  return (
    <View style={s.head}>
      <View style={kit.row}>
        <IconTile icon="cash-register" tint="purple" size={52} />
        <View style={kit.fill}>
          <Text style={s.title} accessibilityRole="header">
            {t('mobile.mgmt.open_shift_title')}
          </Text>
          <Text style={kit.muted}>{t('mobile.mgmt.open_shift_sub')}</Text>
        </View>
      </View>
      {last?.id && (
        <Button
          size="s"
          look="soft"
          icon="file-pdf-box"
          label={t('mobile.pos2.open.last_z_report')}
          busy={sharing}
          onPress={() => share(last.id)}
          style={s.link}
        />
      )}
    </View>
  );
}

type FloatProps = PartProps & { expected: number | null; hold: (float: string | null) => void };

function Float({ opening, set, expected, hold }: FloatProps) {
  const { t } = useTranslation();
  const off = mismatch(opening.float, expected);
  return (
    <FormSection icon="cash" title={t('mobile.mgmt.opening_float')} subtitle={t('mobile.mgmt.opening_float_sub')}>
      {expected !== null && (
        <Panel fill={off ? 'orange' : 'green'} pad={10} gap={2}>
          <Pair label={t('mobile.pos2.open.carry_over')} value={money(expected)} bold="both" />
          {off && <Text style={[kit.muted, { color: TINT.orange.fg }]}>{t('mobile.pos2.open.carry_mismatch')}</Text>}
        </Panel>
      )}
      <MoneyField
        accessibilityLabel={t('mobile.mgmt.opening_float')}
        value={opening.float}
        onFocus={() => hold(opening.float)}
        onBlur={() => hold(null)}
        onChange={(float) => set({ float })}
        placeholder="0"
        style={s.amount}
      />
      <View style={kit.wrap}>
        {QUICK.map((amount) => (
          <OneChip key={amount} look="pill" label={moneyWhole(amount)} onPress={() => set({ float: String(amount) })} />
        ))}
      </View>
      <Text style={kit.muted}>{t('mobile.mgmt.opening_float_hint')}</Text>
      {off && <Reconcile opening={opening} set={set} off={off} />}
    </FormSection>
  );
}

type ReconcileProps = PartProps & { off: NonNullable<ReturnType<typeof mismatch>> };

function Reconcile({ opening, set, off: { direction, amount } }: ReconcileProps) {
  const { t } = useTranslation();
  const { reconcile, reasons, reconcileNote } = opening;
  const codes = direction === 'in' ? RECONCILE_IN_REASONS : RECONCILE_OUT_REASONS;
  return (
    <>
      <ToggleRow
        title={t(`mobile.pos2.open.reconcile_${direction}`, { amount: money(amount) })}
        subtitle={t('mobile.pos2.open.reconcile_hint')}
        value={reconcile}
        onChange={(on) => set({ reconcile: on })}
      />
      {reconcile && (
        <>
          <SelectField
            title={t('mobile.pos2.cash.reason')}
            options={codes.map((id) => ({ id, label: t(`mobile.pos2.cash_reason.${id}`) }))}
            selectedId={reasons[direction]}
            onSelect={(code) => set({ reasons: { ...reasons, [direction]: code as CashReason } })}
          />
          <Field
            accessibilityLabel={t('mobile.pos2.open.reconcile_note')}
            placeholder={t('mobile.pos2.open.reconcile_note')}
            value={reconcileNote}
            onChangeText={(text) => set({ reconcileNote: text })}
          />
        </>
      )}
    </>
  );
}

function Source({ opening, set }: PartProps) {
  const { t } = useTranslation();
  const { source, sourceNote, terminal } = opening;
  return (
    <FormSection icon="bank-transfer-in" title={t('mobile.pos2.open.source')}>
      <View style={s.field}>
        <SelectField
          title={t('mobile.pos2.open.source')}
          options={OPENING_SOURCES.map((id) => ({ id, label: t(`mobile.pos2.open.source_${id}`) }))}
          selectedId={source}
          onSelect={(code) => set({ source: code as OpeningSource })}
        />
        <Text style={kit.muted}>{t(`mobile.pos2.open.source_${source}_hint`)}</Text>
      </View>
      <Field
        label={t('mobile.pos2.open.source_note')}
        required={source === 'other'}
        placeholder={t('mobile.pos2.open.source_note_placeholder')}
        value={sourceNote}
        onChangeText={(text) => set({ sourceNote: text })}
        multiline
      />
      <Field
        label={t('mobile.pos2.open.terminal')}
        placeholder={t('mobile.pos2.open.terminal_placeholder')}
        value={terminal}
        onChangeText={(text) => set({ terminal: text })}
      />
    </FormSection>
  );
}

const s = StyleSheet.create({
  head: { gap: 12, paddingTop: 4 },
  title: { ...kit.heading, fontSize: 20 },
  link: { alignSelf: 'flex-start' },
  amount: { ...kit.amount, fontSize: 22, minHeight: 52 },
  field: { gap: 6 },
});
