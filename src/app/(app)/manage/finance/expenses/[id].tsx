import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { FooterButton } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { finErr } from '@/workspaces/finance/errors';
import { CampaignPanel } from '@/workspaces/finance/expense/campaignPanel';
import { ExpenseFacts, ExpenseHead, useWritesExpenses } from '@/workspaces/finance/expense/facts';
import { useHasCampaigns } from '@/workspaces/finance/expense/furtherData';
import { cancelExpense, type Expense, fetchExpense, postExpense } from '@/workspaces/finance/expenses';

export default function ExpenseCard() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const cancels = useAuthStore(({ claims }) => hasPerm(claims, 'expense.cancel'));
  const writes = useWritesExpenses();
  const hasCampaigns = useHasCampaigns();
  const record = useRecord(() => fetchExpense(id), {
    question: id,
    errorText: finErr,
    terms: ({ total, cash_location_id, supplier_id, employee_id, category_id }, action) =>
      action === 'campaign' ? undefined : [total, cash_location_id, supplier_id, employee_id, category_id],
  });
  useHeader({ title: record.data?.doc_no || t('mobile.fin2.exp.title') });

  const drop = async ({ doc_no }: Expense) => {
    const sure = await ask({
      title: t('mobile.fin2.exp.cancel_title'),
      message: t('mobile.fin2.exp.cancel_body', { doc: doc_no ?? '' }).trim(),
      yes: t('mobile.fin2.exp.cancel'),
      no: t('mobile.fin2.back'),
      danger: true,
    });
    if (sure) await record.act('cancel', () => cancelExpense(id));
  };
  const toCancel = (correct?: '1') =>
    router.navigate({ pathname: '/manage/finance/expenses/cancel/[id]', params: { id, ...(correct && { correct }) } });

  return (
    <RecordPage
      record={record}
      foot={(x) =>
        x.status === 'draft' &&
        writes && (
          <FooterButton
            label={t('mobile.expense.post')}
            onPress={() => record.act('post', () => postExpense(id))}
            busy={record.busy === 'post'}
          />
        )
      }
    >
      {(x) => (
        <>
          <ExpenseHead x={x} />
          {x.status === 'cancelled' && x.cancel_reason && (
            <Notice tone="red" text={t('apc.already_cancelled', { reason: x.cancel_reason })} />
          )}
          {x.status === 'cancelled' && x.replaced_by_id && (
            <Button
              look="soft"
              label={t('mobile.fin2.exp.open_replacement')}
              leads
              onPress={() =>
                router.push({ pathname: '/manage/finance/expenses/[id]', params: { id: x.replaced_by_id ?? '' } })
              }
            />
          )}
          <ExpenseFacts x={x} />
          {x.status === 'posted' && writes && hasCampaigns && <CampaignPanel x={x} record={record} />}
          {x.payable_id && x.status === 'posted' && (
            <Text style={kit.muted}>{t('mobile.fin2.exp.payable_opened')}</Text>
          )}
          {x.status === 'posted' && <Text style={kit.muted}>{t('mobile.fin2.exp.posted_hint')}</Text>}
          {x.status === 'posted' && cancels && (
            <>
              <Button
                look="line"
                icon="pencil-outline"
                label={t('mobile.fin2.exp.correct')}
                leads
                onPress={() => toCancel('1')}
              />
              <Button
                look="line"
                tone="red"
                icon="cancel"
                label={t('mobile.fin2.exp.cancel')}
                leads
                onPress={() => toCancel()}
              />
            </>
          )}
          {x.status === 'draft' && writes && (
            <>
              <Button
                look="line"
                icon="pencil-outline"
                label={t('mobile.fin2.exp.edit')}
                leads
                onPress={() => router.navigate({ pathname: '/manage/finance/expense', params: { id } })}
              />
              <Button
                look="line"
                tone="red"
                icon="cancel"
                label={t('mobile.fin2.exp.cancel')}
                busy={record.busy === 'cancel'}
                onPress={() => drop(x)}
              />
            </>
          )}
        </>
      )}
    </RecordPage>
  );
}
