import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchDeal, setDealStage } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { activeOf, type DealStage, fetchCrmMeta, fetchDealsMeta } from '@/workspaces/crm/meta';
import { StepChoice } from '@/workspaces/crm/stepChoice';

/** `from`: the stage in which the deal was when the new one was chosen. */
const START = { stage: null as string | null, from: '', reason: null as string | null, note: '' };

export default function CrmDealStage() {
  const { id } = useParams<{ id: string }>();
  return <StageForm key={id} id={id} />;
}

/** Moves a deal to another stage; a lost one says why. */
function StageForm({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/crm/deal/[id]', params: { id } });
  const record = useForm(
    async () => {
      const [deal, deals, crm] = await Promise.all([fetchDeal(id), fetchDealsMeta(), fetchCrmMeta()]);
      return { deal, stages: activeOf(deals.stages), reasons: crm.lost_reasons.filter((reason) => reason.is_active) };
    },
    () => START,
    START,
    { errorText: crmErr, terms: ({ deal }) => deal.stage?.id ?? null },
  );
  const { data, form, set } = record;
  const current = data?.deal.stage?.id;
  // Has a colleague moved it meanwhile, all stages show again, and where it is now.
  const chosen = form.from === (current ?? '') && form.stage !== current ? form.stage : null;
  const stage = data?.stages.find((one) => one.id === chosen);
  const lost = stage?.kind === 'lost';
  const reason = lost ? data?.reasons.find((one) => one.id === form.reason) : undefined;
  const move = ({ id: stage_id }: DealStage) => {
    const body = { stage_id, lost_reason_id: reason?.id ?? null, note: form.note.trim() || null };
    return record.act('move', () => setDealStage(id, body, reason?.name), close);
  };
  const choose = (stage: string | null) => {
    record.refuse(null);
    set({ stage, from: current ?? '' });
  };
  return (
    <FormScreen
      record={record}
      saveLabel={stage ? t('mobile.crm.apply_step', { step: stage.name }) : t('crm.apply')}
      onSave={async () => stage && move(stage)}
      disabled={!stage || (lost && !reason)}
    >
      <Text style={kit.heading}>{data?.deal.title}</Text>
      <StepChoice
        steps={data?.stages ?? []}
        current={current}
        chosen={stage}
        onChoose={choose}
        endOf={({ kind, probability }) => (kind === 'open' ? `${probability}%` : undefined)}
      />
      {stage && (
        <FormSection title={stage.name}>
          {lost && (
            <ChoiceChips
              label={t('crm.lost_reason')}
              required
              options={data?.reasons.map((reason) => reason.id) ?? []}
              selected={form.reason}
              onSelect={(reason) => set({ reason })}
              labelOf={(reason) => data?.reasons.find((one) => one.id === reason)?.name ?? ''}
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
