import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { addDays } from '@/ui/days';
import { ErrorLine } from '@/ui/errorLine';
import { ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { MonthCalendar } from '@/ui/monthCalendar';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { DueField } from '@/workspaces/crm/activity/dueField';
import { crmErr } from '@/workspaces/crm/errors';
import {
  actionOf,
  askedBy,
  isComplete,
  type StatusForm,
  statusBody,
  statusForm,
} from '@/workspaces/crm/lead/statusForm';
import { fetchLead, setLeadStatus } from '@/workspaces/crm/leads';
import { activeOf, fetchCrmMeta, type LeadStatus } from '@/workspaces/crm/meta';
import { StepChoice } from '@/workspaces/crm/stepChoice';

export default function CrmLeadStatus() {
  const { id } = useParams<{ id: string }>();
  return <StatusScreen key={id} id={id} />;
}

/** Moves a lead to another status, which may ask for the next call, for what is sent, or why it was lost. */
function StatusScreen({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose({ pathname: '/crm/lead/[id]', params: { id } });
  const record = useForm(
    async () => {
      const [lead, { statuses, lost_reasons }] = await Promise.all([fetchLead(id), fetchCrmMeta()]);
      return { lead, statuses: activeOf(statuses), reasons: activeOf(lost_reasons) };
    },
    ({ lead }) => statusForm(lead),
    statusForm({}),
    { errorText: crmErr, terms: ({ lead }) => [lead.status?.id, lead.merged_into_id], proposes: true },
  );
  const { data, form, set } = record;
  const current = data?.lead.status?.id;
  const isMerged = !!data?.lead.merged_into_id;
  // Has a colleague moved it meanwhile, all statuses show again, and where it is now.
  const chosen = form.from === (current ?? '') && form.status !== current ? form.status : null;
  const status = data?.statuses.find((one) => one.id === chosen);
  const move = (to: LeadStatus) => {
    const reason = data?.reasons.find((one) => one.id === form.reason)?.name;
    return record.act('move', () => setLeadStatus(id, statusBody(form, to), to.kind === 'lost' ? reason : null), close);
  };
  const actionText = (one: LeadStatus) =>
    actionOf(one) === 'none' ? undefined : codeText('crm.act2.a_', actionOf(one));
  return (
    <FormScreen
      record={record}
      saveLabel={status ? t('mobile.crm.apply_step', { step: status.name }) : t('crm.apply')}
      onSave={async () => status && move(status)}
      disabled={!status || isMerged || !isComplete(form, status)}
    >
      <Text style={kit.heading}>{data?.lead.company || data?.lead.name}</Text>
      {isMerged && <ErrorLine text={t('crm.errors.lead_merged')} />}
      <StepChoice
        steps={data?.statuses ?? []}
        current={current}
        chosen={status}
        onChoose={(status) => {
          record.refuse(null);
          set({ status, from: current ?? '' });
        }}
        subOf={actionText}
      />
      {status && (
        <FormSection
          title={status.name}
          subtitle={actionOf(status) === 'none' ? undefined : codeText('crm.act2.hint_', actionOf(status), '')}
        >
          <Asked status={status} form={form} set={set} reasons={data?.reasons ?? []} />
          {actionOf(status) === 'offer' && data?.lead.is_open && (
            <Button
              leads
              look="soft"
              icon="file-document-edit-outline"
              label={t('crm.offer2.button')}
              onPress={() => router.replace({ pathname: '/crm/lead/[id]/offer', params: { id } })}
            />
          )}
          <Field
            label={t('crm.status_note')}
            value={form.note}
            onChangeText={(note) => set({ note })}
            maxLength={2000}
            multiline
          />
        </FormSection>
      )}
    </FormScreen>
  );
}

type AskedProps = {
  status: LeadStatus;
  form: StatusForm;
  set: (change: Partial<StatusForm>) => void;
  reasons: readonly { id: string; name: string }[];
};

/** What the status wants to know. */
function Asked({ status, form, set, reasons }: AskedProps) {
  const { t } = useTranslation();
  const today = useToday();
  const { call, needs } = askedBy(status);
  return (
    <>
      {needs === 'reason' && (
        <ChoiceChips
          label={t('crm.lost_reason')}
          required
          options={reasons.map(({ id }) => id)}
          selected={form.reason}
          onSelect={(reason) => set({ reason })}
          labelOf={(id) => reasons.find((one) => one.id === id)?.name ?? ''}
        />
      )}
      {needs === 'material' && (
        <>
          <Field
            required
            label={t('crm.act2.material')}
            placeholder={t('crm.act2.material_ph')}
            value={form.material}
            onChangeText={(material) => set({ material })}
            maxLength={300}
          />
          <ToggleRow title={t('crm.act2.sent_now')} value={form.sent} onChange={(sent) => set({ sent })} />
        </>
      )}
      {needs === 'dev' && (
        <Field
          required
          label={t('crm.act2.dev')}
          placeholder={t('crm.act2.dev_ph')}
          value={form.dev}
          onChangeText={(dev) => set({ dev })}
          maxLength={300}
        />
      )}
      {needs === 'until' && (
        <>
          <FieldLabel required>{t('crm.act2.trial_end')}</FieldLabel>
          <MonthCalendar
            after={addDays(today, -1)}
            until={addDays(today, 365)}
            opens={today}
            value={form.until}
            onChange={(until) => set({ until })}
          />
          {!!form.until && form.until < today && <Text style={kit.error}>{t('mobile.crm.in_past')}</Text>}
        </>
      )}
      {call === 'may' && (
        <ToggleRow
          title={t(needs === 'material' ? 'crm.act2.after_material' : 'crm.act2.follow_up_opt')}
          value={form.follows}
          onChange={(follows) => set({ follows })}
        />
      )}
      {(call === 'must' || (call === 'may' && form.follows)) && (
        <DueField
          label={t(call === 'must' ? 'crm.act2.next_call' : 'crm.due')}
          value={form.due}
          onChange={(due) => set({ due })}
        />
      )}
    </>
  );
}
