import { useTranslation } from 'react-i18next';
import { Field } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { DecimalField } from '@/ui/numberField';
import { dec, sendDec } from '@/ui/numbers';
import { useShared } from '@/ui/sharedAnswer';
import { projectErr } from '../errors';
import { badNum, badSum } from '../hours';
import type { Project, ProjectHead } from '../projects';
import { projectMeta } from '../useProject';

/** A project's head as it is typed; nothing is an empty text. */
export type HeadForm = Record<keyof ProjectHead, string>;
export const EMPTY_HEAD: HeadForm = {
  ...{ name: '', manager_id: '', start_date: '', planned_go_live: '', support_until: '' },
  ...{ budget_hours: '', budget_amount: '', description: '' },
};
export const headOf = (project: Project): HeadForm => ({
  name: project.name,
  manager_id: project.manager_id ?? '',
  start_date: project.start_date ?? '',
  planned_go_live: project.planned_go_live ?? '',
  support_until: project.support_until ?? '',
  budget_hours: dec(project.budget_hours),
  budget_amount: dec(project.budget_amount),
  description: project.description ?? '',
});
/** The fields given, as the server takes them. */
export const headBody = <F extends Partial<HeadForm>>(form: F) =>
  Object.fromEntries(
    Object.entries(form).map(([name, text]) => [name, name.startsWith('budget') ? sendDec(text) : text.trim() || null]),
  ) as { [K in keyof F & keyof ProjectHead]: ProjectHead[K] };
export const isBadHead = ({ name, budget_hours, budget_amount }: HeadForm) =>
  !name.trim() || badNum(budget_hours) || badSum(budget_amount);

type Props = { form: HeadForm; set: (change: Partial<HeadForm>) => void };

export function NameField({ form, set }: Props) {
  const { t } = useTranslation();
  return (
    <Field required label={t('prj.name')} value={form.name} onChangeText={(name) => set({ name })} maxLength={200} />
  );
}

/** `name`: the manager's, who may be none of the users to choose from. */
export function ManagerField({ form, set, name }: Props & { name?: string | null }) {
  const { t } = useTranslation();
  const meta = useShared(projectMeta, { errorText: projectErr });
  return (
    <ListField
      list={meta}
      captioned
      title={t('prj.manager')}
      icon="account-tie-outline"
      placeholder={name || '—'}
      options={[{ id: null, label: '—' }, ...(meta.data?.users ?? []).map((one) => ({ id: one.id, label: one.name }))]}
      selectedId={form.manager_id || null}
      onSelect={(id) => set({ manager_id: id ?? '' })}
    />
  );
}

export function BudgetFields({ form, set }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <DecimalField
        label={t('prj.budget_hours')}
        value={form.budget_hours}
        onChange={(budget_hours) => set({ budget_hours })}
        isBad={badNum}
        maxLength={10}
      />
      <DecimalField
        label={t('prj.budget_amount')}
        value={form.budget_amount}
        onChange={(budget_amount) => set({ budget_amount })}
        isBad={badSum}
        maxLength={14}
      />
      <Field
        multiline
        label={t('prj.description')}
        value={form.description}
        onChangeText={(description) => set({ description })}
        maxLength={4000}
      />
    </>
  );
}
