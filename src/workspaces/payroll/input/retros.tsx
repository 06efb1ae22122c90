import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { Field, FieldLabel } from '@/ui/form';
import { joined } from '@/ui/format';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { dotted, isBadAmount } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useToday } from '@/ui/useDay';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { mask, StaffField } from '@/workspaces/hr/kit';
import {
  cancelRetro,
  createRetro,
  fetchRetros,
  previewRetro,
  type RetroAdjustment,
  type RetroPreview,
  settleRetro,
} from '../inputs';
import { type Entries, EntryForm, EntryList, monthText, type TabProps, usePayrollRights } from './parts';
import { START, withFound, withWhose } from './retro';

/** Differences of months whose pay is approved: they are paid, or held back, in a later one. */
export function Retros({ tabs }: TabProps) {
  const { t } = useTranslation();
  const { runs, approves } = usePayrollRights();
  const [settling, setSettling] = useState<string | null>(null);
  const list = useRecord(() => fetchRetros(), { errorText: hrErr });
  return (
    <EntryList
      of={list}
      head={
        <>
          {tabs}
          <Text style={kit.muted}>{t('mobile.hr2.w.pr.retro_hint')}</Text>
          {runs && <RetroForm list={list} />}
        </>
      }
      row={(one) => (
        <RetroCard
          of={one}
          settles={approves}
          cancels={runs}
          settling={one.id === settling}
          onSettling={(on) => setSettling(on ? one.id : null)}
          reload={list.reload}
        />
      )}
    />
  );
}

function RetroForm({ list }: { list: Entries<RetroAdjustment> }) {
  const { t } = useTranslation();
  const thisMonth = useToday().slice(0, 7);
  const [form, setForm] = useState(START);
  const set = (change: Partial<typeof START>) => setForm((all) => ({ ...all, ...change }));
  const checking = useAction((e) => hrErr(e));
  const { employee, component, difference, reason, found } = form;
  const month = form.month || thisMonth;

  const check = async () => {
    list.refuse(null);
    await checking.run('check', async () => {
      const preview = await previewRetro(employee, month);
      setForm((all) => withFound(all, preview));
    });
  };
  const add = () => {
    checking.setError(null);
    if (isBadAmount(difference)) return list.refuse(t('mobile.crm2.bad_number'));
    const sent = { employee_id: employee, month, component, difference: dotted(difference), reason };
    return list.act(
      'add',
      () => createRetro(sent),
      () => set({ component: '', difference: '', reason: '', found: null, filled: false }),
    );
  };
  return (
    <EntryForm
      to={{ ...list, sending: list.sending || checking.busy !== null, refusal: list.refusal ?? checking.error }}
      title={t('mobile.hr2.x.add')}
      ready={!!employee && !!component.trim() && !!difference.trim() && !!reason.trim()}
      onAdd={add}
      beside={
        <Button
          label={t('mobile.hr2.w.pr.check')}
          look="soft"
          size="l"
          busy={checking.busy !== null}
          disabled={!employee}
          onPress={check}
        />
      }
    >
      <StaffField
        required
        formerToo
        title={t('mobile.hr2.w.employee')}
        placeholder={t('mobile.ui.select')}
        value={employee}
        onChange={(one) => setForm((all) => withWhose(all, { employee: one }))}
      />
      <FieldLabel>{t('mobile.hr2.w.pr.original_month')}</FieldLabel>
      <MonthStepper period={month} onChange={(one) => setForm((all) => withWhose(all, { month: one }))} />
      <Field
        required
        label={t('mobile.hr2.w.component')}
        value={component}
        onChangeText={(typed) => set({ component: typed })}
      />
      <MoneyField
        required
        minus
        comma="first"
        label={t('mobile.hr2.w.pr.difference')}
        value={difference}
        onChange={(typed) => set({ difference: typed, filled: false })}
      />
      <Field
        required
        label={t('mobile.hr2.w.reason')}
        value={reason}
        onChangeText={(typed) => set({ reason: typed })}
      />
      {found && <Found of={found} />}
    </EntryForm>
  );
}

function Found({ of }: { of: RetroPreview }) {
  const { t } = useTranslation();
  const text = of.ok
    ? t('mobile.hr2.w.pr.retro_preview', { g: mask(of.gross_difference), n: mask(of.net_difference) })
    : of.reason;
  return text ? <Notice tone="blue" text={text} /> : null;
}

type CardProps = {
  of: RetroAdjustment;
  settles: boolean;
  cancels: boolean;
  /** The month in which it is paid is being chosen. */
  settling: boolean;
  onSettling: (on: boolean) => void;
  reload: () => unknown;
};

const TONE = { PENDING: 'orange' } as const;

function RetroCard({ of, settles, cancels, settling, onSettling, reload }: CardProps) {
  const { t, i18n } = useTranslation();
  const [asks, setAsks] = useState(false);
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row: of });
  const name = t('mobile.hr2.x.cancel_retro');
  const original = monthText(of.original, i18n.language);
  const cancel = async (reason: string) => {
    let done = false;
    await act(
      'cancel',
      () => cancelRetro(of.id, reason),
      () => {
        done = true;
        setAsks(false);
      },
    );
    return done;
  };
  const isOpen = of.status === 'PENDING';
  return (
    <Panel
      title={of.employee_name}
      right={
        <Pill
          label={codeText('mobile.hr2.w.pr.retro_status.', of.status)}
          tone={TONE[of.status as keyof typeof TONE] ?? 'grey'}
        />
      }
    >
      <Pair label={t('mobile.hr2.w.pr.original_month')} value={original} />
      <Pair label={t('mobile.hr2.w.component')} value={of.component} />
      <Pair
        label={t('mobile.hr2.w.pr.difference')}
        value={mask(of.difference)}
        bold="value"
        color={Number(of.difference) < 0 ? colors.danger : undefined}
      />
      <Text style={kit.muted}>
        {of.settled_into ? `${of.reason} → ${monthText(of.settled_into, i18n.language)}` : of.reason}
      </Text>
      {isOpen && settles && settling && (
        <Settling
          busy={busy === 'settle'}
          onClose={() => onSettling(false)}
          onSettle={(month) =>
            act(
              'settle',
              () => settleRetro(of.id, month),
              () => onSettling(false),
            )
          }
        />
      )}
      {isOpen && !settling && (settles || cancels) && (
        <View style={kit.wrap}>
          {settles && (
            <Button
              size="s"
              look="soft"
              label={t('mobile.hr2.w.pr.settle_into')}
              disabled={busy !== null}
              onPress={() => onSettling(true)}
            />
          )}
          {cancels && (
            <Button size="s" look="soft" tone="red" label={name} busy={busy !== null} onPress={() => setAsks(true)} />
          )}
        </View>
      )}
      <TextSheet
        visible={asks}
        title={joined(t('mobile.hr2.w.pr.retro'), name)}
        hint={joined(of.employee_name, original, mask(of.difference))}
        label={t('mobile.hr2.w.reason')}
        confirm={name}
        danger
        keep
        busy={busy !== null}
        onSubmit={cancel}
        onClose={() => setAsks(false)}
      />
    </Panel>
  );
}

type SettlingProps = { busy: boolean; onClose: () => void; onSettle: (month: string) => Promise<unknown> };

/** Chooses the month in which it is paid. */
function Settling({ busy, onClose, onSettle }: SettlingProps) {
  const { t } = useTranslation();
  const thisMonth = useToday().slice(0, 7);
  const [chosen, setMonth] = useState<string | null>(null);
  const month = chosen ?? thisMonth;
  return (
    <>
      <FieldLabel>{t('mobile.hr2.w.pr.settle_into')}</FieldLabel>
      <MonthStepper period={month} onChange={setMonth} />
      <View style={kit.wrap}>
        <Button size="s" look="line" tone="grey" label={t('mobile.ui.cancel')} disabled={busy} onPress={onClose} />
        <Button size="s" label={t('mobile.hr2.x.settle')} busy={busy} onPress={() => onSettle(month)} />
      </View>
    </>
  );
}
