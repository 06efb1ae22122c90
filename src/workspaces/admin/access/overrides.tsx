import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useAuthStore } from '@/core/session';
import { errorIn } from '@/ui/errors';
import { FormSection, SearchBox, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, type Tone } from '@/ui/theme';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { savePermissionOverrides } from '../users';
import {
  type Effect,
  fetchUserRights,
  fromRole,
  inForce,
  lockOf,
  mayGrant,
  overrideForm,
  overridesOf,
} from './overrideRules';
import { PermissionGroups, PermissionName } from './permissionGroups';
import { findPermissions, type Permission } from './permissions';

const rightsError = errorIn('mobile.admin_extra.ov_err');

/** What one user may do beyond their roles, and what they may not do in spite of them. */
export function PermissionOverrides({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/admin/users');
  const me = useAuthStore(({ claims }) => claims);
  const record = useForm(
    () => fetchUserRights(id),
    ({ overrides }) => overrideForm(overrides),
    {},
    { errorText: rightsError },
  );
  const { data: rights, form, touched, set } = record;
  useAskBack(record.isChanged);
  const [search, setSearch] = useState('');
  const query = useDeferredValue(search); // what is typed shows first
  const [changedOnly, setChangedOnly] = useState(false);
  if (!rights) return <PageState error={record.error} onRetry={record.reload} />;

  const { user, given } = rights;
  const overrides = overridesOf(form);
  const lock = lockOf(me, user);
  const groups = findPermissions(rights.groups, query, (code) => !changedOnly || overrides.has(code));
  const save = () => {
    if (lock || !touched) return close();
    const sent = [...overrides].map(([permission, effect]) => ({ permission, effect }));
    return record.act('save', () => savePermissionOverrides(id, sent), close);
  };

  return (
    <FormScreen saveLabel={t('mobile.admin_extra.ov_save')} onSave={save} record={record}>
      {lock && <Notice tone="orange" icon="lock-outline" text={t(`mobile.admin_extra.ov_${lock}`)} />}
      <FormSection
        icon="account-key-outline"
        title={user.name || user.phone || '—'}
        subtitle={t('mobile.admin_extra.ov_intro', { n: overrides.size })}
      >
        {given.all && <Text style={kit.muted}>{t('mobile.admin_extra.ov_wildcard')}</Text>}
        <SearchBox placeholder={t('mobile.admin_extra.ov_search')} value={search} onChangeText={setSearch} />
        <ToggleRow title={t('mobile.admin_extra.ov_changed_only')} value={changedOnly} onChange={setChangedOnly} />
        <PermissionGroups
          groups={groups}
          open={changedOnly || query.trim() !== ''}
          countOf={(codes) => {
            const count = codes.filter((code) => overrides.has(code)).length;
            return { text: count > 0 ? String(count) : '', on: count > 0 };
          }}
          row={(one) => (
            <OverrideRow
              permission={one}
              state={overrides.get(one.code) ?? 'role'}
              given={fromRole(given, one.code)}
              on={inForce(given, overrides, one.code)}
              locked={lock !== null}
              grants={mayGrant(me, one.code)}
              onChange={(state) => set({ [one.code]: state === 'role' ? undefined : state })}
            />
          )}
        />
        {groups.length === 0 && <Text style={kit.muted}>{t('mobile.admin_extra.ov_none')}</Text>}
      </FormSection>
      <Text style={kit.muted}>{t('mobile.admin_extra.ov_note')}</Text>
    </FormScreen>
  );
}

type State = Effect | 'role';
const TONES: Record<State, Tone> = { role: 'grey', grant: 'green', revoke: 'red' };

type RowProps = {
  permission: Permission;
  state: State;
  /** By a role. */
  given: boolean;
  /** The user has it. */
  on: boolean;
  locked: boolean;
  grants: boolean;
  onChange: (state: State) => void;
};

function OverrideRow({ permission, state, given, on, locked, grants, onChange }: RowProps) {
  const { t } = useTranslation();
  const labels = {
    role: t(given ? 'mobile.admin_extra.ov_role_yes' : 'mobile.admin_extra.ov_role_no'),
    grant: t('mobile.admin_extra.ov_grant'),
    revoke: t('mobile.admin_extra.ov_revoke'),
  };
  return (
    <View style={s.row}>
      <View style={kit.row}>
        <Icon
          name={on ? 'check-circle' : 'close-circle-outline'}
          size={22}
          color={on ? TINT.green.fg : colors.textMuted}
        />
        <PermissionName permission={permission} />
      </View>
      <View style={s.states} accessibilityRole="radiogroup">
        {(['role', 'grant', 'revoke'] as const).map((one) => {
          const chosen = one === state;
          const off = locked || (one === 'grant' && !grants && !chosen);
          const { fg, bg } = TINT[TONES[one]];
          return (
            <Tap
              key={one}
              role="radio"
              on={chosen}
              disabled={off}
              onPress={() => onChange(one)}
              style={[s.state, chosen && { backgroundColor: bg, borderColor: fg }, off && s.off]}
            >
              <Text style={[s.text, chosen && { ...fonts.bodyBold, color: fg }]}>{labels[one]}</Text>
            </Tap>
          );
        })}
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  row: { gap: 8, paddingVertical: 10 },
  states: { flexDirection: 'row', gap: 6 },
  state: {
    flex: 1,
    minHeight: 38,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderWidth: 1,
    borderRadius: 10,
    borderColor: colors.border,
  },
  text: { ...fonts.bodyMedium, fontSize: 13.5, textAlign: 'center', color: colors.textMuted },
  off: { opacity: 0.45 },
});
