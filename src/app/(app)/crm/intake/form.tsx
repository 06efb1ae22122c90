import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { fetchCampaignOptions } from '@/core/company/campaigns';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Pair } from '@/ui/pair';
import { useShared } from '@/ui/sharedAnswer';
import { useClose, useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { kindText } from '@/workspaces/crm/channel/facts';
import { bodyOf, formOf, NEW_CHANNEL } from '@/workspaces/crm/channel/form';
import { AdRules, Connection, Defaults, FieldMap, Owners } from '@/workspaces/crm/channel/sections';
import { CHANNEL_KINDS, fetchChannel, saveChannel } from '@/workspaces/crm/channels';
import { crmErr } from '@/workspaces/crm/errors';
import { crmMeta } from '@/workspaces/crm/setup';

export default function ChannelFormScreen() {
  const { id } = useParams();
  return <ChannelForm key={id} id={id} />;
}

/** How leads from one source are taken in. */
function ChannelForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose('/crm/intake');
  const meta = useShared(crmMeta, { errorText: crmErr });
  const campaigns = useFresh(() => fetchCampaignOptions(true), { focus: false, errorText: crmErr });
  const record = useForm(id ? () => fetchChannel(id) : null, formOf, NEW_CHANNEL, {
    errorText: crmErr,
    rows: { map: (line) => line, rules: (rule) => rule },
  });
  const { data: stored, form, set } = record;
  useHeader({ title: id ? (stored?.name ?? '') : t('crm.intake.new') });
  const save = () =>
    record.act(
      'save',
      () => saveChannel(id, bodyOf(form)),
      (saved) =>
        id ? close() : leave(() => router.replace({ pathname: '/crm/intake/[id]', params: { id: saved.id } })),
    );
  const part = { form, set, stored };
  return (
    <FormScreen saveLabel={t('crm.save')} onSave={save} record={record} disabled={!form.name.trim()}>
      <FormSection icon="inbox-arrow-down-outline" title={t('crm.intake.title')}>
        {id ? (
          <Pair label={t('crm.intake.kind')} value={kindText(form.kind)} />
        ) : (
          <ChoiceChips
            label={t('crm.intake.kind')}
            options={CHANNEL_KINDS}
            selected={form.kind}
            onSelect={(kind) => set({ kind })}
            labelOf={kindText}
          />
        )}
        <Field
          required
          label={t('crm.intake.name')}
          maxLength={120}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <ToggleRow title={t('crm.intake.active')} value={form.is_active} onChange={(is_active) => set({ is_active })} />
      </FormSection>
      <Defaults {...part} meta={meta} campaigns={campaigns} />
      <Owners {...part} meta={meta} />
      <Connection {...part} />
      {form.kind === 'whatsapp' ? <AdRules {...part} campaigns={campaigns} /> : <FieldMap {...part} />}
    </FormScreen>
  );
}
