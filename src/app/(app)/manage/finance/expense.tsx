import { Redirect } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { today } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useLines } from '@/ui/useLines';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { bodyOf, formOf, hasBadShare, netOf, problemOf, sharesOf } from '@/workspaces/finance/expense/form';
import { FurtherData } from '@/workspaces/finance/expense/furtherData';
import { HowPaid } from '@/workspaces/finance/expense/howPaid';
import { WhatFor } from '@/workspaces/finance/expense/whatFor';
import { type Expense, fetchExpense, saveExpense, vatOf } from '@/workspaces/finance/expenses';
import { finErr } from '@/workspaces/finance/kit';

export default function ExpenseScreen() {
  const { id } = useParams<{ id?: string }>();
  return id ? <Draft key={id} id={id} /> : <ExpenseForm draft={null} />;
}

function Draft({ id }: { id: string }) {
  const { t } = useTranslation();
  const { data, error, reload } = useFresh(() => fetchExpense(id), { focus: false });
  useHeader({ title: t('mobile.fin2.exp.edit_title', { doc: data?.doc_no ?? '' }).trim() });
  if (!data) return <PageState error={error} onRetry={reload} />;
  if (data.status !== 'draft') return <Redirect href={{ pathname: '/manage/finance/expenses/[id]', params: { id } }} />;
  return <ExpenseForm draft={data} />;
}

function ExpenseForm({ draft }: { draft: Expense | null }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/expenses');
  const [form, setForm] = useState(() => formOf(draft));
  const split = useLines(() => sharesOf(draft));
  const [more, setMore] = useState(
    () => !!(form.contract || form.account || form.eqaime || form.campaign || form.ad || split.lines.length),
  );
  const { busy, error, setError, run } = useAction(finErr);
  const off = busy !== null;
  useStay(off);

  const problem = problemOf(form, split.lines);
  const save = async (action: 'post' | 'draft') => {
    if (problem && (action === 'post' || problem === 'invalid_amount')) {
      return setError(t(`mobile.fin2.err.${problem}`));
    }
    if (hasBadShare(split.lines)) {
      setMore(true); // the share is marked there
      return setError(t('mobile.crm2.bad_number'));
    }
    await run(action, async () => {
      const body = bodyOf(form, split.lines, { action, today: today(), tender: draft?.tender });
      const { doc_no, total } = await saveExpense(draft?.id, body);
      close();
      tell(
        t(action === 'post' ? 'mobile.expense.posted' : 'mobile.expense.drafted', { doc: doc_no ?? '' }).trim(),
        money(total),
      );
    });
  };

  const fields = {
    form,
    draft,
    disabled: off,
    set: (change: Partial<typeof form>) => setForm((f) => ({ ...f, ...change })),
  };
  const net = netOf(form);
  const { vat, total } = vatOf(net, form.vat);
  return (
    <FormScreen
      saveLabel={t('mobile.expense.post')}
      onSave={() => save('post')}
      saving={busy === 'post'}
      disabled={problem !== null}
      secondaryLabel={t('mobile.expense.draft')}
      onSecondary={() => save('draft')}
      error={error}
    >
      <WhatFor {...fields} />
      <HowPaid {...fields} />
      <FormSection icon="text-box-outline" title={t('mobile.expense.details')}>
        <Field
          label={t('mobile.expense.memo')}
          placeholder={t('mobile.expense.memo_ph')}
          value={form.memo}
          onChangeText={(memo) => fields.set({ memo })}
          multiline
          editable={!off}
        />
        <Field
          label={t('mobile.expense.invoice_no')}
          value={form.invoice}
          onChangeText={(invoice) => fields.set({ invoice })}
          maxLength={60}
          autoCorrect={false}
          editable={!off}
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
