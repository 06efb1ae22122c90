import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { DigitField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { useForm } from '@/ui/useRecord';
import { subsErr } from '@/workspaces/subs/errors';
import { fetchSubsSettings, type SubsSettings, saveSubsSettings } from '@/workspaces/subs/figures';
import { okInt } from '@/workspaces/subs/terms';

const START = { auto: false, days: '', location: null as string | null, text: '' };
const formOf = ({ auto_billing, due_days, location_id, reminder_text }: SubsSettings): typeof START => ({
  auto: auto_billing,
  days: String(due_days),
  location: location_id,
  text: reminder_text ?? '',
});

/** How contracts are billed, and what late payers are written. */
export default function SubsSettingsScreen() {
  const { t } = useTranslation();
  const [saved, setSaved] = useState(false);
  const record = useForm(fetchSubsSettings, formOf, START, { errorText: subsErr });
  const { data, form } = record;
  const isBad = !okInt(form.days, 0, 180);
  const set = (change: Partial<typeof START>) => {
    setSaved(false);
    record.set(change);
  };
  const save = () => {
    setSaved(false);
    const body = {
      auto_billing: form.auto,
      due_days: Number(form.days),
      location_id: form.location,
      reminder_text: form.text.trim() ? form.text : null,
    };
    return record.act(
      'save',
      async (now) => {
        await saveSubsSettings(body);
        return { ...now, ...body };
      },
      (there) => {
        record.setData(there);
        record.reset(); // what is changed elsewhere from now on shows
        setSaved(true);
      },
    );
  };
  const places = (data?.locations ?? []).map(({ id, name }) => ({ id, label: name }));
  return (
    <FormScreen record={record} saveLabel={t('mobile.subs4.save')} onSave={save} disabled={isBad}>
      <FormSection icon="cog-outline" title={t('mobile.subs4.settings')}>
        <ToggleRow
          title={t('mobile.subs4.set.auto')}
          subtitle={t('mobile.subs4.set.auto_hint')}
          value={form.auto}
          onChange={(auto) => set({ auto })}
        />
        <DigitField
          label={t('mobile.subs4.set.due_days')}
          value={form.days}
          onChange={(days) => set({ days })}
          fault={isBad ? t('mobile.subs4.bad_due_days') : null}
          maxLength={3}
        />
        <SelectField
          captioned
          title={t('mobile.subs4.set.location')}
          icon="store-outline"
          options={[{ id: null, label: '—' }, ...places]}
          selectedId={form.location}
          onSelect={(location) => set({ location })}
          placeholder="—"
        />
        <Field
          multiline
          label={t('mobile.subs4.set.reminder')}
          value={form.text}
          onChangeText={(text) => set({ text })}
          helper={t('mobile.subs4.set.reminder_hint')}
        />
      </FormSection>
      {saved && <Notice tone="green" icon="check" text={t('mobile.subs4.saved')} />}
    </FormScreen>
  );
}
