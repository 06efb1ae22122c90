import type { ParseKeys } from 'i18next';
import type { ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { PageState } from '@/ui/pageState';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { NewMaterial, NewPurchase } from '@/workspaces/service/line/goods';
import { NewExpense, NewTask, NewTime } from '@/workspaces/service/line/work';

const KINDS: Record<string, [title: ParseKeys, form: ComponentType<{ id: string }>]> = {
  material: ['mobile.svc2.mat.add', NewMaterial],
  time: ['mobile.svc2.time.add', NewTime],
  expense: ['mobile.svc2.exp.add', NewExpense],
  purchase: ['mobile.svc2.pur.add', NewPurchase],
  task: ['mobile.svc2.task.add', NewTask],
};

/** A new line of a work order. */
export default function NewLine() {
  const { t } = useTranslation();
  const { id = '', type = '' } = useParams();
  const [title, Form] = (Object.hasOwn(KINDS, type) && id && KINDS[type]) || [];
  useHeader({ title: title ? t(title) : '' });
  return Form ? <Form key={`${type} ${id}`} id={id} /> : <PageState error={t('mobile.svc2.not_found')} />;
}
