import { useTranslation } from 'react-i18next';
import { pathId } from '@/core/paths';
import { changedFields } from '@/core/sameFields';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { ask } from '@/ui/dialog';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { FormScreen, Locked } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { DecimalField } from '@/ui/numberField';
import { dec, numberOf, sendDec } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import {
  deleteMilestone,
  fetchBilling,
  type MilestoneInput,
  type MilestoneTrigger,
  MS_TRIGGERS,
  type PrjMilestone,
  saveMilestone,
} from '@/workspaces/projects/billing';
import { projectErr } from '@/workspaces/projects/errors';
import { badNum, badSum } from '@/workspaces/projects/hours';
import { triggerText } from '@/workspaces/projects/texts';

const START = { name: '', percent: '', amount: '', trigger: 'date' as MilestoneTrigger, due_date: '' };
type Form = typeof START;
const formOf = ({ name, percent, amount, trigger, due_date }: PrjMilestone): Form => ({
  name: name ?? '',
  percent: percent ? dec(percent) : '',
  amount: amount ? dec(amount) : '',
  trigger: trigger || 'date',
  due_date: due_date ?? '',
});
const bodyOf = ({ name, percent, amount, trigger, due_date }: Form): MilestoneInput => ({
  name: name.trim(),
  percent: sendDec(percent),
  amount: sendDec(amount),
  trigger,
  due_date: (trigger === 'date' && due_date) || null,
});
const isBadPercent = (text: string) => badNum(text) || numberOf(text) > 100;

/** The id in what the address holds of a milestone, which may be anything; null for none. */
function idIn(text: string): string | null {
  try {
    const { id } = Object(JSON.parse(text));
    return typeof id === 'string' || typeof id === 'number' ? String(id) : null;
  } catch {
    return null;
  }
}

export default function MilestonePage() {
  const { t } = useTranslation();
  const { id = '', ms } = useParams<{ id?: string; ms?: string }>();
  const milestone = ms ? idIn(ms) : undefined;
  if (milestone === null) return <PageState error={t('mobile.prj.not_found')} />;
  return <MilestoneForm key={`${id} ${milestone}`} project={id} id={milestone} />;
}

/** A part of a project's price: a share of its budget, or a sum. */
function MilestoneForm({ project, id }: { project: string; id: string | undefined }) {
  const { t } = useTranslation();
  const close = useClose(`/projects/project/${pathId(project)}/billing`);
  const bills = useAuthStore(({ claims }) => hasPerm(claims, 'projects.billing'));
  const listed = async () => (await fetchBilling(project)).milestones;
  const record = useForm(id ? () => fromList(listed(), id, t('mobile.prj.not_found')) : null, formOf, START, {
    errorText: projectErr,
  });
  const { data, form, set } = record;
  const { name, percent, amount, trigger, due_date } = form;
  const isBad =
    !name.trim() ||
    !(percent.trim() || amount.trim()) ||
    isBadPercent(percent) ||
    badSum(amount) ||
    (trigger === 'date' && !due_date);

  const save = () =>
    record.act(
      'save',
      (there) => saveMilestone(project, id, id ? changedFields(bodyOf(formOf(there)), bodyOf(form)) : bodyOf(form)),
      close,
    );
  const remove = async (id: string) => {
    const title = t('mobile.prj2.delete_ms_q');
    if (await ask({ title, message: data?.name, yes: t('common.delete'), danger: true }))
      await record.act('delete', () => deleteMilestone(project, id), close);
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t(id ? 'prj.save' : 'prj.add')}
      onSave={save}
      disabled={isBad}
      readOnly={!bills}
      onDelete={id && data?.status === 'planned' ? () => remove(id) : undefined}
      deleteLabel={t('common.delete')}
    >
      <Locked on={!bills}>
        <FormSection icon="flag-checkered" title={t('prj.time.milestones')} subtitle={t('prj.time.budget_note')}>
          <Field
            required
            label={t('prj.time.ms_name')}
            value={name}
            onChangeText={(text) => set({ name: text })}
            maxLength={200}
          />
          <DecimalField
            label={t('prj.time.ms_percent')}
            value={percent}
            onChange={(text) => set({ percent: text, ...(text.trim() && { amount: '' }) })}
            fault={isBadPercent(percent) ? t('mobile.prj2.bad_pct') : null}
            isBad={isBadPercent}
            maxLength={6}
          />
          <DecimalField
            label={t('prj.time.ms_amount')}
            value={amount}
            onChange={(text) => set({ amount: text, ...(text.trim() && { percent: '' }) })}
            isBad={badSum}
            helper={badSum(amount) ? undefined : t('mobile.prj2.ms_one_of')}
            maxLength={14}
          />
          <ChoiceChips
            label={t('prj.time.ms_trigger')}
            options={MS_TRIGGERS}
            selected={trigger}
            onSelect={(one) => set({ trigger: one })}
            labelOf={triggerText}
          />
          {trigger === 'date' && (
            <DateField label={t('prj.time.ms_due')} value={due_date} onChange={(day) => set({ due_date: day })} />
          )}
        </FormSection>
      </Locked>
    </FormScreen>
  );
}
