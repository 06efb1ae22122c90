import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchNkaRegister, type NkaRegister, saveNkaRegister } from '@/workspaces/tax/cashRegisters';
import { taxErr } from '@/workspaces/tax/errors';
import { useMonth } from '@/workspaces/tax/periodPage';
import { PlaceField } from '@/workspaces/tax/placeField';
import { RegisterForm } from '@/workspaces/tax/registerForm';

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
  const register = useForm(id ? () => fetchNkaRegister(id) : null, toForm, START, { errorText: taxErr });
  const { form, set } = register;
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
    <RegisterForm record={register} title={t('tax.nka_register')} onSave={save}>
      <FormSection icon="cash-register" title={t('tax.nka_register')}>
        <Field required label={t('tax.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <Field
          label={t('tax.nka_serial')}
          selectTextOnFocus
          value={form.serial}
          onChangeText={(serial) => set({ serial })}
          autoCapitalize="characters"
          autoCorrect={false}
        />
        <PlaceField value={form.place} onChange={(place) => set({ place })} />
        <ToggleRow title={t('common.status_active')} value={form.active} onChange={(active) => set({ active })} />
        <Text style={kit.muted}>{t('tax.nka_match_hint')}</Text>
      </FormSection>
    </RegisterForm>
  );
}
