import { useTranslation } from 'react-i18next';
import { fromServer } from '@/core/api';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { RecordForm } from '@/ui/listRecordForm';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { type DowntimeReason, fetchDowntimeReasons, saveDowntimeReason } from '@/workspaces/manufacturing/reasons';

const START = { code: '', name_az: '', name_ru: '', name_en: '', planned: false, active: true };
const toForm = ({ code, name_az, name_ru, name_en, planned, active }: DowntimeReason): typeof START => ({
  ...{ code: code ?? '', name_az, name_ru: name_ru ?? '', name_en: name_en ?? '', planned, active },
});

/** Why an operation may stand still. */
export default function DowntimeReasonScreen() {
  const { t } = useTranslation();
  const params = useParams<{ id?: string }>();
  const id = params.id === 'new' ? undefined : params.id;
  return (
    <RecordForm
      key={id}
      id={id}
      home="/manufacturing/settings"
      list={() => fromServer(() => fetchDowntimeReasons())}
      toForm={toForm}
      start={START}
      errorText={mfgErr}
      check={({ code, name_az }) => (code.trim() && name_az.trim() ? null : t('mobile.mfg4.settings.reason_required'))}
      save={(form) =>
        saveDowntimeReason(id, {
          ...form,
          code: form.code.trim(),
          name_az: form.name_az.trim(),
          name_ru: form.name_ru.trim() || null,
          name_en: form.name_en.trim() || null,
        })
      }
      saveLabel={t('common.save')}
    >
      {(form, set) => <Fields isNew={!id} form={form} set={set} />}
    </RecordForm>
  );
}

type Props = { isNew: boolean; form: typeof START; set: (change: Partial<typeof START>) => void };

function Fields({ isNew, form, set }: Props) {
  const { t } = useTranslation();
  useHeader({
    title: isNew ? t('mobile.mfg4.settings.reason_add') : form.name_az || t('mobile.mfg4.settings.reasons'),
  });
  return (
    <FormSection
      icon="pause-circle-outline"
      title={t('mobile.mfg4.settings.reasons')}
      subtitle={t('mobile.mfg4.settings.reasons_hint')}
    >
      <Field
        required
        autoCapitalize="none"
        autoCorrect={false}
        maxLength={30}
        label={t('mobile.mfg4.settings.reason_code')}
        value={form.code}
        onChangeText={(code) => set({ code })}
      />
      {(['name_az', 'name_ru', 'name_en'] as const).map((name) => (
        <Field
          key={name}
          required={name === 'name_az'}
          maxLength={120}
          label={t(`mobile.mfg4.settings.${name}`)}
          value={form[name]}
          onChangeText={(text) => set({ [name]: text })}
        />
      ))}
      <ToggleRow
        title={t('mobile.mfg4.settings.reason_planned')}
        value={form.planned}
        onChange={(planned) => set({ planned })}
      />
      <ToggleRow
        title={t('mobile.mfg4.settings.reason_active')}
        value={form.active}
        onChange={(active) => set({ active })}
      />
    </FormSection>
  );
}
