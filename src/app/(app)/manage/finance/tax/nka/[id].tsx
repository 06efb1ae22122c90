import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchNkaRegister, type NkaRegister, saveNkaRegister } from '@/workspaces/tax/cashRegisters';
import { taxErr } from '@/workspaces/tax/errors';
import { useMonth } from '@/workspaces/tax/periodPage';
import { PlaceField } from '@/workspaces/tax/placeField';

const START = { name: '', serial: '', place: null as string | null, active: true };
const toForm = ({ name, nka_serial, location_id, active }: NkaRegister): typeof START => ({
  name,
  serial: nka_serial ?? '',
  place: location_id,
  active,
});

export default function RegisterScreen() {
  const { id } = useParams();
  return <Register key={id} id={id === 'new' ? undefined : id} />;
}

function Register({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/tax/nka');
  const [period] = useMonth();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const register = useForm(id ? () => fetchNkaRegister(id) : null, toForm, START, { errorText: taxErr });
  const { data, form, set } = register;
  useHeader({ title: data?.name || t('tax.nka_register') });
  const save = () => {
    const body = {
      period,
      name: form.name.trim(),
      nka_serial: form.serial.trim() || null,
      location_id: form.place,
      active: form.active,
    };
    return register.act('save', () => saveNkaRegister(id, body), close);
  };
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={register} disabled={!edits || !form.name.trim()}>
      <FormSection icon="cash-register" title={t('tax.nka_register')}>
        <Field
          required
          label={t('tax.name')}
          value={form.name}
          onChangeText={(name) => set({ name })}
          editable={edits}
        />
        <Field
          label={t('tax.nka_serial')}
          value={form.serial}
          onChangeText={(serial) => set({ serial })}
          autoCapitalize="characters"
          autoCorrect={false}
          editable={edits}
        />
        <PlaceField value={form.place} onChange={(place) => set({ place })} disabled={!edits} />
        <ToggleRow
          title={t('common.status_active')}
          value={form.active}
          onChange={(active) => set({ active })}
          disabled={!edits}
        />
        <Text style={kit.muted}>{t('tax.nka_match_hint')}</Text>
      </FormSection>
    </FormScreen>
  );
}
