import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchLocations } from '@/core/company/places';
import { useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ask } from '@/ui/dialog';
import { errorIn } from '@/ui/errors';
import { ChoiceChips, Field, FormSection, noAutofill, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { fetchRoles, type Role } from '../roles';
import { fetchUser, saveUser } from '../users';
import { NEW_USER, pinDigits, rolesFor, rolesOf, typesFor, userFault, userForm, userInput } from './userRules';

const PLAIN = { autoCapitalize: 'none', autoCorrect: false } as const;

/** A new account, or the one with this id. */
export function UserForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/manage/admin/users');
  const me = useAuthStore(({ claims }) => claims);
  const byOwner = me?.role === 'owner';
  const roles = useFresh(fetchRoles, { focus: false });
  const places = useFresh(fetchLocations, { focus: false });
  const record = useForm(id ? () => fetchUser(id) : null, userForm, NEW_USER, {
    errorText: errorIn('mobile.users_form'),
  });
  const { form, set } = record;

  const { type } = form;
  const was = record.data?.role;
  const locked = type === 'owner' && !byOwner;
  const shops = (places.data ?? []).filter((place) => place.active !== false);
  const own = rolesOf(form);
  const tick = (role: string) => set({ ticked: { ...form.ticked, [role]: !own.includes(role) } });
  const save = async () => {
    if (locked) return close();
    const fault = userFault(form, !id);
    if (fault) return record.refuse(t(fault));
    const loses = type !== was || !form.active || form.roles.some((role) => !own.includes(role));
    const question = {
      title: t('mobile.admin_extra.own_q'),
      message: t('mobile.admin_extra.own_sub'),
      yes: t('mobile.users_form.save'),
      danger: true,
    };
    if (id === me?.sub && loses && !(await ask(question))) return;
    return record.act('save', () => saveUser(id, userInput(form, was, roles.data ?? [])), close);
  };

  return (
    <FormScreen
      saveLabel={t('mobile.users_form.save')}
      onSave={save}
      record={record}
      disabled={was === 'owner' && type !== was && !roles.data} // which role the owner's is, the list tells
    >
      {locked && <Notice tone="orange" icon="lock-outline" text={t('mobile.users_form.owner_only')} />}
      <FormSection icon="account-outline" title={t('mobile.users_form.sec_user')}>
        <ChoiceChips
          label={t('mobile.users_form.type')}
          options={typesFor(type, byOwner)}
          selected={type}
          onSelect={(one) => set({ type: one })}
          labelOf={(one) => t(`mobile.users_form.type_${one}`)}
          disabled={locked}
        />
        <Text style={kit.muted}>{codeText('mobile.users_form.type_', `${type}_hint`, '')}</Text>
        <Field
          required
          label={t('mobile.users_form.name')}
          value={form.name}
          onChangeText={(name) => set({ name })}
          editable={!locked}
        />
        <ListField
          list={places}
          captioned
          title={t('mobile.users_form.location')}
          icon="storefront-outline"
          placeholder={t('mobile.users_form.no_location')}
          options={[
            { id: null, label: t('mobile.users_form.no_location') },
            ...shops.map((place) => ({ id: place.id, label: place.name })),
          ]}
          selectedId={form.location}
          onSelect={(location) => set({ location })}
          disabled={locked}
        />
      </FormSection>

      <FormSection
        icon="login"
        title={t('mobile.users_form.sec_signin')}
        subtitle={t('mobile.users_form.sec_signin_sub')}
      >
        <Field
          label={t('mobile.users_form.phone')}
          placeholder="+994 50 123 45 67"
          keyboardType="phone-pad"
          value={form.phone}
          onChangeText={(phone) => set({ phone })}
          editable={!locked}
        />
        <Field
          {...PLAIN}
          label={t('mobile.users_form.email')}
          keyboardType="email-address"
          value={form.email}
          onChangeText={(email) => set({ email })}
          editable={!locked}
        />
        <Field
          {...PLAIN}
          secureTextEntry
          autoComplete="new-password"
          label={t(id ? 'mobile.users_form.new_password' : 'mobile.users_form.password')}
          helper={t('mobile.users_form.password_hint')}
          value={form.password}
          onChangeText={(password) => set({ password })}
          editable={!locked}
        />
        {(type === 'cashier' || form.pin !== '') && (
          <Field
            {...noAutofill}
            secureTextEntry
            keyboardType="number-pad"
            label={t(form.hasPin ? 'mobile.users_form.new_pin' : 'mobile.users_form.pin')}
            helper={t('mobile.users_form.pin_hint')}
            value={form.pin}
            onChangeText={(text) => set({ pin: pinDigits(text) })}
            editable={!locked}
          />
        )}
      </FormSection>

      <FormSection
        icon="shield-account-outline"
        title={t('mobile.users_form.sec_roles')}
        subtitle={t('mobile.users_form.sec_roles_sub')}
      >
        {!roles.data && <PageState inline error={roles.error} onRetry={roles.reload} />}
        {rolesFor(type, roles.data ?? []).map((role) => (
          <RoleRow key={role.id} role={role} on={own.includes(role.id)} disabled={locked} onPress={tick} />
        ))}
        {!id && own.length === 0 && <Text style={kit.muted}>{t('mobile.users_form.default_role')}</Text>}
      </FormSection>

      {id && (
        <MenuGroup>
          <MenuRow
            first
            icon="account-key-outline"
            tint="purple"
            title={t('mobile.admin_extra.ov_title')}
            subtitle={t('mobile.admin_extra.ov_row_sub')}
            onPress={() => router.navigate({ pathname: '/manage/admin/users/overrides/[id]', params: { id } })}
          />
        </MenuGroup>
      )}
      <FormSection icon="cog-outline" title={t('mobile.mgmt.status')}>
        <ToggleRow
          title={t('mobile.users_form.active')}
          subtitle={t('mobile.users_form.active_sub')}
          value={form.active}
          onChange={(active) => set({ active })}
          disabled={locked}
        />
      </FormSection>
    </FormScreen>
  );
}

type RoleRowProps = { role: Role; on: boolean; disabled: boolean; onPress: (id: string) => void };

function RoleRow({ role, on, disabled, onPress }: RoleRowProps) {
  const { t } = useTranslation();
  return (
    <Tap role="checkbox" on={on} disabled={disabled} onPress={() => onPress(role.id)} style={s.role}>
      <TickBox on={on} />
      <View style={kit.fill}>
        <Text style={kit.text}>{role.name_az}</Text>
        <Text style={kit.muted}>
          {t('mobile.mgmt.perms_members', { p: role.permission_count, m: role.member_count })}
        </Text>
      </View>
    </Tap>
  );
}

const s = StyleSheet.create({ role: { ...kit.row, minHeight: 48 } });
