import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchExpenseCategories } from '@/core/company/expenseCategories';
import { tell } from '@/ui/dialog';
import { detailOf, errorText } from '@/ui/errors';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { amountOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { ManagerApprovalSheet } from '@/workspaces/pos/approvalSheets';
import { moveCash, NeedsManagerError } from '@/workspaces/pos/moveCash';
import { loadCurrentShift, useShiftStore } from '@/workspaces/pos/shiftStore';
import {
  CASH_IN_REASONS,
  CASH_OUT_REASONS,
  type CashAdjustment,
  type CashReason,
  fetchDrawerBalance,
} from '@/workspaces/pos/shifts';

const REASONS = { in: CASH_IN_REASONS, out: CASH_OUT_REASONS } as const;
const DIRECTIONS = ['in', 'out'] as const;
type Direction = (typeof DIRECTIONS)[number];

export default function CashAdjustmentScreen() {
  const { t } = useTranslation();
  const close = useClose('/pos');
  const shift = useShiftStore((s) => s.shift);
  useEffect(() => {
    if (!useShiftStore.getState().shift) loadCurrentShift(); // opened by a link
  }, []);
  const { data: balance } = useFresh(shift && (() => fetchDrawerBalance(shift.location_id)), {
    question: shift?.id,
    focus: false,
  });
  const { data: categories } = useFresh(fetchExpenseCategories, { question: shift?.id, focus: false });
  const [direction, setDirection] = useState<Direction>('in');
  const [text, setText] = useState('');
  const [reason, setReason] = useState<CashReason>(CASH_IN_REASONS[0]);
  const [category, setCategory] = useState<string | null>(null);
  const [note, setNote] = useState('');
  const [waiting, setWaiting] = useState<CashAdjustment | null>(null);

  const out = direction === 'out';
  const amount = amountOf(text);
  const over = out && balance !== null && amount > balance;
  const short = (has: unknown) =>
    t('mobile.pos2.cash.insufficient', { balance: money(Number(has ?? 0)), requested: money(amount) });
  const { busy, error, setError, run } = useAction((e) => {
    if (e instanceof NeedsManagerError) return t('mobile.pos2.offline_cash_needs_perm');
    const { code, balance } = detailOf(e);
    return code === 'insufficient_cash' ? short(balance) : errorText(e, { none: 'mobile.pos2.offline_error' });
  });

  const send = (adjustment: CashAdjustment, approval?: string) =>
    run('save', async () => {
      const outcome = await moveCash(adjustment, approval).catch((e) => {
        if (detailOf(e).code !== 'needs_manager_approval') throw e;
        setWaiting(adjustment);
      });
      if (!outcome) return;
      close();
      const done = outcome === 'queued' ? 'mobile.pos2.offline_cash_queued' : 'mobile.pos2.cash.saved_body';
      tell(t('mobile.pos2.cash.saved_title'), t(done, { amount: money(adjustment.amount) }));
    });
  const save = async () =>
    shift &&
    send({
      direction,
      amount,
      reason,
      reason_note: note.trim() || null,
      location_id: shift.location_id,
      account: 'cash',
      expense_category_id: out ? category : null,
    });
  const turn = (to: Direction) => {
    setDirection(to);
    setReason(REASONS[to][0]);
    setError(null);
  };
  return (
    <>
      <FormScreen
        saveLabel={t('mobile.pos2.save')}
        onSave={save}
        saving={busy !== null}
        disabled={!shift || amount <= 0 || over}
        error={error}
      >
        <FormSection icon="swap-vertical" title={t('mobile.pos2.cash.direction')}>
          <ChoiceChips
            options={DIRECTIONS}
            selected={direction}
            onSelect={turn}
            labelOf={(one) => t(`mobile.pos2.cash.${one}`)}
          />
        </FormSection>
        <FormSection icon="cash" title={t('mobile.pos2.cash.amount')}>
          <MoneyField
            accessibilityLabel={t('mobile.pos2.cash.amount')}
            value={text}
            onChange={setText}
            placeholder="0"
            style={[
              { ...kit.amount, fontSize: 22, minHeight: 52 },
              over && { borderColor: colors.danger, outlineColor: colors.danger },
            ]}
          />
          {out && balance !== null && (
            <Pair
              label={t('mobile.pos2.cash.drawer_balance')}
              value={money(balance)}
              color={over ? colors.danger : undefined}
            />
          )}
          {over && <Text style={kit.error}>{short(balance)}</Text>}
        </FormSection>
        <FormSection icon="text-box-outline" title={t('mobile.pos2.cash.reason')}>
          <SelectField
            title={t('mobile.pos2.cash.reason')}
            options={REASONS[direction].map((id) => ({ id, label: t(`mobile.pos2.cash_reason.${id}`) }))}
            selectedId={reason}
            onSelect={(code) => setReason(code as CashReason)}
          />
          {out && categories && categories.length > 0 && (
            <SelectField
              title={t('mobile.pos2.cash.expense_category')}
              placeholder={t('mobile.pos2.cash.expense_category')}
              options={[{ id: null, label: '—' }, ...categories.map(({ id, name }) => ({ id, label: name }))]}
              selectedId={category ?? undefined}
              onSelect={setCategory}
            />
          )}
          <Field
            label={t('mobile.pos2.cash.note')}
            placeholder={t('mobile.pos2.cash.note_placeholder')}
            value={note}
            onChangeText={setNote}
            multiline
          />
        </FormSection>
      </FormScreen>
      <ManagerApprovalSheet
        visible={waiting !== null}
        perm="cash.write"
        reason={t('mobile.pos2.approval.reason_cash')}
        onApproved={(token) => waiting && send(waiting, token)}
        onClose={() => setWaiting(null)}
      />
    </>
  );
}
