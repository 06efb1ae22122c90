import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips, Field, noAutofill } from '@/ui/form';
import { joined } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { DigitField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { fetchAdminUsers, USER_TYPES } from '@/workspaces/admin/users';
import { useStaff } from '../employees';
import { hrErr } from '../errors';
import { NEW_LOGIN } from './master';
import type { PartProps } from './personFields';

/** With which account somebody signs in: one that nobody else has, or a new one. */
export function LoginFields({ form, set, of }: PartProps) {
  const { t } = useTranslation();
  const users = useFresh(() => fetchAdminUsers(), { focus: false, errorText: hrErr });
  const staff = useStaff(true).data ?? [];
  const own = of?.user_id;
  const taken = new Set(staff.filter(({ id, active }) => id !== of?.id && active !== false).map((one) => one.user_id));
  const free = (users.data ?? []).filter(({ id, is_active }) => id === own || (is_active && !taken.has(id)));
  const options = free.map(({ id, name, email, phone }) => ({ id, label: joined(name, email || phone) || id }));
  return (
    <>
      <ListField
        captioned
        list={users}
        title={t('mobile.hr2.w.linked_user')}
        options={[
          { id: null, label: t('mobile.hr2.w.no_linked_user') },
          { id: NEW_LOGIN, label: t('mobile.hr2.w.create_user_option') },
          ...withOwn(options, own),
        ]}
        selectedId={form.user_id || null}
        onSelect={(id) => set({ user_id: id ?? '' })}
      />
      <Text style={kit.muted}>{t('mobile.hr2.w.linked_user_hint')}</Text>
      {form.user_id === NEW_LOGIN && (
        <Panel title={t('mobile.hr2.w.new_user_title')} gap={12}>
          <Text style={kit.muted}>{t('mobile.hr2.w.new_user_hint')}</Text>
          <ChoiceChips
            options={USER_TYPES}
            selected={form.role}
            onSelect={(role) => set({ role })}
            labelOf={(role) => t(`mobile.users_form.type_${role}`)}
          />
          <Field
            keyboardType="email-address"
            autoCapitalize="none"
            autoCorrect={false}
            label={t('mobile.users_form.email')}
            placeholder={form.email}
            value={form.login_email ?? form.email}
            onChangeText={(login_email) => set({ login_email })}
          />
          <Field
            secureTextEntry
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete="new-password"
            label={t('mobile.hr2.w.new_user_password')}
            value={form.password}
            onChangeText={(password) => set({ password })}
          />
          {form.role === 'cashier' && (
            <DigitField
              {...noAutofill}
              secureTextEntry
              most={6}
              label={t('mobile.hr2.w.new_user_pin')}
              value={form.pin}
              onChange={(pin) => set({ pin })}
            />
          )}
        </Panel>
      )}
    </>
  );
}
