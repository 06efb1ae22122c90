import { Redirect, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { today } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { showMineOf, useLines } from '@/ui/useLines';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { leadsToBooked } from '@/workspaces/finance/drafts';
import { finErr } from '@/workspaces/finance/errors';
import {
  bodyOf,
  formOf,
  hasBadShare,
  netOf,
  problemOf,
  shareAsSent,
  sharesOf,
} from '@/workspaces/finance/expense/form';
import { FurtherData } from '@/workspaces/finance/expense/furtherData';
import { HowPaid } from '@/workspaces/finance/expense/howPaid';
import { WhatFor } from '@/workspaces/finance/expense/whatFor';
import { fetchExpense, saveExpense, vatOf } from '@/workspaces/finance/expenses';

export default function ExpenseScreen() {
  const { id } = useParams<{ id?: string }>();
  return <ExpenseForm key={id} id={id} />;
}

function ExpenseForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/manage/finance/expenses');
  const record = useForm(id ? () => fetchExpense(id) : null, formOf, formOf(null), {
    errorText: finErr,
    terms: (draft) => [formOf(draft), sharesOf(draft)],
  });
  const { data: draft, form, set, refuse } = record;
  const split = useLines(() => sharesOf(draft), draft, shareAsSent);
  const [opened, setMore] = useState<boolean | null>(null); // null: while there is something in it
  const more =
    opened ?? !!(form.contract || form.account || form.eqaime || form.campaign || form.ad || split.lines.length);
  const title = t('mobile.fin2.exp.edit_title', { doc: draft?.doc_no ?? '' }).trim();
  useHeader({ title: id ? title : t('mobile.expense.title') });
  if (id && draft && draft.status !== 'draft') return <ToCard id={id} why={record.refusal} />;

  const problem = problemOf(form, split.lines);
  const save = async (action: 'post' | 'draft') => {
    if (problem && (action === 'post' || problem === 'invalid_amount')) {
      return refuse(t(`mobile.fin2.err.${problem}`));
    }
    if (hasBadShare(split.lines)) {
      setMore(true); // the share is marked there
      return refuse(t('mobile.crm2.bad_number'));
    }
    const body = bodyOf(form, split.lines, { action, today: today(), tender: draft?.tender });
    const toBooked = leadsToBooked(body, (there) =>
      router.navigate({ pathname: '/manage/finance/expenses/[id]', params: { id: there } }),
    );
    await record.act(
      action,
      () => saveExpense(id, body).catch(toBooked),
      ({ doc_no, total }) => {
        close();
        const posted = action === 'post' ? 'mobile.expense.posted' : 'mobile.expense.drafted';
        tell(t(posted, { doc: doc_no ?? '' }).trim(), money(total));
      },
    );
  };

  const fields = { form, draft, set };
  const net = netOf(form);
  const { vat, total } = vatOf(net, form.vat);
  return (
    <FormScreen
      saveLabel={t('mobile.expense.post')}
      onSave={() => save('post')}
      record={{ ...record, showMine: showMineOf(record, split) }}
      disabled={problem !== null}
      secondaryLabel={t('mobile.expense.draft')}
      onSecondary={() => save('draft')}
    >
      <WhatFor {...fields} />
      <HowPaid {...fields} />
      <FormSection icon="text-box-outline" title={t('mobile.expense.details')}>
        <Field
          label={t('mobile.expense.memo')}
          placeholder={t('mobile.expense.memo_ph')}
          value={form.memo}
          onChangeText={(memo) => set({ memo })}
          multiline
        />
        <Field
          label={t('mobile.expense.invoice_no')}
          value={form.invoice}
          onChangeText={(invoice) => set({ invoice })}
          maxLength={60}
          autoCorrect={false}
        />
      </FormSection>
      <Button
        look="soft"
        icon={more ? 'chevron-up' : 'chevron-down'}
        label={t('mobile.fin2.xe.more')}
        leads
        onPress={() => setMore(!more)}
      />
      {more ? (
        <FurtherData {...fields} split={split} />
      ) : (
        problem === 'split_mismatch' && <ErrorLine text={t('mobile.fin2.err.split_mismatch')} />
      )}
      <Panel gap={2}>
        <Pair label={t('mobile.expense.sum_amount')} value={money(net)} />
        <Pair label={t('mobile.expense.vat')} value={money(vat)} />
        <Pair line="above" bold="both" label={t('mobile.expense.total')} value={money(total)} />
      </Panel>
    </FormScreen>
  );
}

/** A colleague may have posted the draft meanwhile: its card shows how it is booked. */
function ToCard({ id, why }: { id: string; why: string | null }) {
  const { t } = useTranslation();
  useEffect(() => {
    if (why) tell(t('common.error'), why);
  }, [t, why]);
  return <Redirect href={{ pathname: '/manage/finance/expenses/[id]', params: { id } }} />;
}
