import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { createActivity } from '@/workspaces/crm/activities';
import { aboutCall, type CallForm, callBody, NO_CALL } from '@/workspaces/crm/activity/loggedCall';
import { emptyNext, NextStepSection, openNext } from '@/workspaces/crm/activity/nextStep';
import { hasResult, NO_RESULT, ResultFields } from '@/workspaces/crm/activity/result';
import { crmErr } from '@/workspaces/crm/errors';
import { fetchLead } from '@/workspaces/crm/leads';

type Params = { lead: string; minutes?: string; activity?: string };

export default function CrmCallResult() {
  const call = useParams<Params>();
  return <CallResultForm key={JSON.stringify(call)} {...call} />;
}

/** How a call to a lead went. `minutes` and `activity`: how long it took, and the planned call that it was. */
function CallResultForm({
  lead,
  minutes = '',
  activity = null,
}: Omit<Params, 'activity'> & { activity?: string | null }) {
  const { t } = useTranslation();
  const close = useClose('/crm/day');
  const [start] = useState<CallForm>(() => ({
    ...{ ...NO_RESULT, duration: minutes, completes: activity },
    ...{ plan: false, next: emptyNext() },
  }));
  const record = useForm(
    () => fetchLead(lead),
    () => start,
    start,
    { errorText: crmErr, terms: () => undefined },
  );
  const { data, form, set } = record;
  const { calls, asks, choice, mustPlan } = aboutCall(data ?? { activities: [], is_open: false }, form.completes);
  const save = async () => {
    if (!data) return;
    set({ completes: choice, plan: mustPlan || form.plan }); // also when a colleague closes the call and plans another one
    await record.act(
      'save',
      () => createActivity(callBody(data, form)).catch(openNext(() => set({ plan: true }))),
      close,
    );
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t('crm.save')}
      onSave={save}
      disabled={!hasResult('call', form) || (asks && choice === null)}
    >
      {data && (
        <Panel title={data.company || data.name} gap={2}>
          <Text style={kit.muted}>{joined(data.doc_no, data.phone)}</Text>
        </Panel>
      )}
      <FormSection icon="phone-check-outline" title={t('crm.result')}>
        <ResultFields kind="call" form={form} set={set} />
      </FormSection>
      {asks && (
        <FormSection title={t('crm.completes')}>
          <ChoiceChips
            label={t('crm.completes_pick')}
            options={[...calls.map(({ id }) => id), NO_CALL]}
            selected={choice}
            onSelect={(completes) => set({ completes })}
            labelOf={(id) => calls.find((one) => one.id === id)?.subject ?? t('crm.completes_none')}
          />
        </FormSection>
      )}
      <NextStepSection
        required={mustPlan}
        by={mustPlan ? undefined : 'plan'}
        on={form.plan}
        onSwitch={(plan) => set({ plan })}
        value={form.next}
        onChange={(next) => set({ next })}
      />
    </FormScreen>
  );
}
