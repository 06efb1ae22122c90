import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ask } from '@/ui/dialog';
import { Field, FormSection, SearchBox, Toggle, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { deleteRole, fetchPermissionCatalog, fetchRole, type Role, saveRole } from '../roles';
import { PermissionGroups, PermissionName } from './permissionGroups';
import { findPermissions, permissionLabel, roleCode } from './permissions';

type Permissions = ReadonlySet<string>;
const toForm = ({ name_az, description, active, permissions }: Role) => ({
  name: name_az,
  description: description ?? '',
  active,
  held: new Set(permissions) as Permissions,
  turned: new Map() as ReadonlyMap<string, boolean>, // what was changed of them here
});
const EMPTY: ReturnType<typeof toForm> = {
  name: '',
  description: '',
  active: true,
  held: new Set(),
  turned: new Map(),
};
const codesOf = ({ held, turned }: typeof EMPTY): Permissions =>
  new Set([...held, ...turned.keys()].filter((code) => turned.get(code) ?? true));

/** A new role, or the one with this id. */
export function RoleForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/admin/roles');
  const catalog = useFresh(fetchPermissionCatalog, { focus: false });
  const record = useForm(id ? () => fetchRole(id) : null, toForm, EMPTY);
  const { data: role, form, set } = record;
  useAskBack(() => [...form.turned].some(([code, on]) => on !== form.held.has(code)));
  const [search, setSearch] = useState('');
  const query = useDeferredValue(search); // what is typed shows first
  if (!catalog.data) return <PageState error={catalog.error} onRetry={catalog.reload} />;

  const { name } = form;
  const codes = codesOf(form);
  const all = role?.has_wildcard ?? false;
  const turn = (some: string[], on: boolean) =>
    set(({ turned }) => ({ turned: new Map([...turned, ...some.map((code) => [code, on] as const)]) }));

  const save = () => {
    if (!name.trim()) return record.refuse(t('mobile.roles_form.err_name'));
    const body = {
      ...(!id && { code: roleCode(name) }),
      name_az: name.trim(),
      description: form.description.trim() || null,
      active: form.active,
      ...(!all && { permissions: [...codes] }),
    };
    return record.act('save', () => saveRole(id, body), close);
  };
  const remove = async (id: string) => {
    const sure = await ask({
      title: t('mobile.roles_form.delete_q', { name }),
      message: t('mobile.roles_form.delete_body'),
      yes: t('mobile.roles_form.delete'),
      no: t('mobile.roles_form.no'),
      danger: true,
    });
    if (sure) await record.act('delete', () => deleteRole(id), close);
  };
  const unused = role && !role.is_system && role.member_count === 0;

  return (
    <FormScreen
      saveLabel={t('mobile.roles_form.save')}
      onSave={save}
      record={record}
      onDelete={unused ? () => remove(role.id) : undefined}
      deleteLabel={t('mobile.roles_form.delete')}
    >
      {all && <Notice tone="orange" icon="lock-outline" text={t('mobile.roles_form.owner_lock')} />}
      <FormSection
        icon="shield-account-outline"
        title={t('mobile.mgmt.sec_role')}
        subtitle={role ? t('mobile.mgmt.perms_members', { p: codes.size, m: role.member_count }) : undefined}
      >
        <Field
          required
          label={t('mobile.roles_form.name_az')}
          maxLength={120}
          value={name}
          onChangeText={(name) => set({ name })}
        />
        <Field
          multiline
          label={t('mobile.roles_form.description')}
          value={form.description}
          onChangeText={(description) => set({ description })}
        />
        <ToggleRow title={t('mobile.roles_form.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
      {!all && (
        <FormSection
          icon="key-outline"
          title={t('mobile.roles_form.perms')}
          subtitle={t('mobile.roles_form.perms_sub', { n: codes.size })}
        >
          <SearchBox placeholder={t('mobile.roles_form.perm_search')} value={search} onChangeText={setSearch} />
          <PermissionGroups
            groups={findPermissions(catalog.data, query)}
            open={query.trim() !== ''}
            countOf={(shown) => {
              const on = shown.filter((code) => codes.has(code)).length;
              return { text: `${on}/${shown.length}`, on: on > 0 };
            }}
            head={(shown) => (
              <View style={s.links}>
                <Tap onPress={() => turn(shown, true)}>
                  <Text style={kit.link}>{t('mobile.roles_form.all_on')}</Text>
                </Tap>
                <Tap onPress={() => turn(shown, false)}>
                  <Text style={kit.link}>{t('mobile.roles_form.all_off')}</Text>
                </Tap>
              </View>
            )}
            row={(one) => (
              <View style={s.row}>
                <PermissionName permission={one} />
                <Toggle
                  title={permissionLabel(one)}
                  value={codes.has(one.code)}
                  onChange={(on) => turn([one.code], on)}
                />
              </View>
            )}
          />
        </FormSection>
      )}
    </FormScreen>
  );
}

const s = StyleSheet.create({
  links: { flexDirection: 'row', gap: 24, paddingVertical: 8 },
  row: { ...kit.row, minHeight: 56, paddingVertical: 4 },
});
