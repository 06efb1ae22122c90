import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { SelectField } from '@/ui/picker';
import { useShared } from '@/ui/sharedAnswer';
import { useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { emptyNext, NextStepSection, nextBody } from '@/workspaces/crm/activity/nextStep';
import { crmErr } from '@/workspaces/crm/errors';
import { DuplicatesPanel } from '@/workspaces/crm/lead/duplicates';
import { LeadFields } from '@/workspaces/crm/lead/fields';
import { canSave, duplicatesIn, leadBody, leadForm, PHONE_START, phoneOf } from '@/workspaces/crm/lead/form';
import { createLead } from '@/workspaces/crm/leads';
import type { Duplicates } from '@/workspaces/crm/records';
import { crmMeta } from '@/workspaces/crm/setup';

const newLead = () => ({
  ...{ ...leadForm(), phone: PHONE_START, plan: false, next: emptyNext() },
  status: null as string | null,
  owner: null as string | null,
  /** Found by the last try to save; the next one makes the lead in spite of them. */
  found: null as Duplicates | null,
});
/** What the server knows people by. */
const KNOWN_BY = ['phone', 'email', 'voen'];

/** A new lead, unless it is there already. */
export default function CrmNewLead() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const meta = useShared(crmMeta).data;
  const [start] = useState(newLead);
  const record = useForm(null, () => start, start, { errorText: crmErr });
  const { form, set } = record;
  const { status, owner, found, plan, next, ...lead } = form;
  const statuses = (meta?.statuses ?? []).filter(({ is_active, kind }) => is_active && kind === 'open');
  const save = () => {
    const fields = leadBody(lead);
    const body = {
      ...{ ...fields, phone: phoneOf(fields.phone), status_id: status, owner_id: owner },
      ...{ next: plan ? nextBody(next) : null, force: found !== null },
    };
    const send = async () => {
      try {
        return { made: await createLead(body) };
      } catch (e) {
        const found = duplicatesIn(e);
        if (!found) throw e;
        return { found };
      }
    };
    return record.act('save', send, ({ made, found }) => {
      if (!made) return set({ found });
      leave(() => router.replace({ pathname: '/crm/lead/[id]', params: { id: made.id } }));
    });
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t(found ? 'crm.dup_save_anyway' : 'crm.save')}
      onSave={save}
      disabled={!canSave(lead)}
      showAt={found && 0}
    >
      {found && <DuplicatesPanel of={found} hint={t('crm.dup_hint')} />}
      <LeadFields
        form={lead}
        set={(change) => set(KNOWN_BY.some((name) => name in change) ? { ...change, found: null } : change)}
      />
      {meta && (statuses.length > 1 || meta.can_assign) && (
        <FormSection icon="flag-outline" title={t('crm.f.status')}>
          {statuses.length > 1 && (
            <SelectField
              captioned
              icon="flag-outline"
              title={t('crm.f.status')}
              options={statuses.map(({ id, name }) => ({ id, label: name }))}
              selectedId={status ?? statuses[0].id}
              onSelect={(status) => set({ status })}
            />
          )}
          {meta.can_assign && (
            <SelectField
              captioned
              icon="account-tie-outline"
              title={t('crm.f.owner')}
              options={[
                { id: null, label: t('crm.me') },
                ...meta.users.filter(({ id }) => id !== meta.me).map(({ id, name }) => ({ id, label: name })),
              ]}
              selectedId={owner}
              onSelect={(owner) => set({ owner })}
            />
          )}
        </FormSection>
      )}
      <NextStepSection
        by="plan"
        hint={t('crm.next_step_hint')}
        on={plan}
        onSwitch={(plan) => set({ plan })}
        value={next}
        onChange={(next) => set({ next })}
      />
    </FormScreen>
  );
}
