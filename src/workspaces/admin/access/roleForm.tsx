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
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import { deleteRole, fetchPermissionCatalog, fetchRole, type Role, saveRole } from '../roles';
import { PermissionGroups, PermissionName } from './permissionGroups';
import { findPermissions, permissionLabel, roleCode } from './permissions';

const toForm = ({ name_az, description, active, permissions }: Role) => ({
  name: name_az,
  description: description ?? '',
  active,
  codes: new Set(permissions),
});
const EMPTY = { name: '', description: '', active: true, codes: new Set<string>() };

/** A new role, or the one with this id. */
export function RoleForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/admin/roles');
  const loaded = useFresh(
    async () => {
      const [groups, role] = await Promise.all([fetchPermissionCatalog(), id ? fetchRole(id) : null]);
      return { groups, role };
    },
    { focus: false },
  );
  const role = loaded.data?.role ?? null;
  const { form, set } = useFill(role, toForm, EMPTY);
  const [search, setSearch] = useState('');
  const query = useDeferredValue(search); // what is typed shows first
  const { busy, error, setError, run } = useAction();
  useStay(busy !== null);
  if (!loaded.data) return <PageState error={loaded.error} onRetry={loaded.reload} />;

  const { name, codes } = form;
  const off = busy !== null;
  const all = role?.has_wildcard ?? false;
  const turn = (some: string[], on: boolean) =>
    set(({ codes }) => ({
      codes: new Set(on ? [...codes, ...some] : [...codes].filter((code) => !some.includes(code))),
    }));

  const save = () => {
    if (!name.trim()) return setError(t('mobile.roles_form.err_name'));
    return run('save', async () => {
      await saveRole(id, {
        ...(!id && { code: roleCode(name) }),
        name_az: name.trim(),
        description: form.description.trim() || null,
        active: form.active,
        ...(!all && { permissions: [...codes] }),
      });
      close();
    });
  };
  const remove = async (id: string) => {
    const sure = await ask({
      title: t('mobile.roles_form.delete_q', { name }),
      message: t('mobile.roles_form.delete_body'),
      yes: t('mobile.roles_form.delete'),
      no: t('mobile.roles_form.no'),
      danger: true,
    });
    if (!sure) return;
    await run('delete', async () => {
      await deleteRole(id);
      close();
    });
  };
  const unused = role && !role.is_system && role.member_count === 0;

  return (
    <FormScreen
      saveLabel={t('mobile.roles_form.save')}
      onSave={save}
      saving={busy === 'save'}
      disabled={off}
      error={error}
      onDelete={unused && !off ? () => remove(role.id) : undefined}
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
          editable={!off}
        />
        <Field
          multiline
          label={t('mobile.roles_form.description')}
          value={form.description}
          onChangeText={(description) => set({ description })}
          editable={!off}
        />
        <ToggleRow
          title={t('mobile.roles_form.active')}
          value={form.active}
          onChange={(active) => set({ active })}
          disabled={off}
        />
      </FormSection>
      {!all && (
        <FormSection
          icon="key-outline"
          title={t('mobile.roles_form.perms')}
          subtitle={t('mobile.roles_form.perms_sub', { n: codes.size })}
        >
          <SearchBox placeholder={t('mobile.roles_form.perm_search')} value={search} onChangeText={setSearch} />
          <PermissionGroups
            groups={findPermissions(loaded.data.groups, query)}
            open={query.trim() !== ''}
            countOf={(shown) => {
              const on = shown.filter((code) => codes.has(code)).length;
              return { text: `${on}/${shown.length}`, on: on > 0 };
            }}
            head={(shown) => (
              <View style={s.links}>
                <Tap disabled={off} onPress={() => turn(shown, true)}>
                  <Text style={kit.link}>{t('mobile.roles_form.all_on')}</Text>
                </Tap>
                <Tap disabled={off} onPress={() => turn(shown, false)}>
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
                  disabled={off}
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
