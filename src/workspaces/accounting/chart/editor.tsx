import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { DayField } from '@/ui/dayField';
import { addDays } from '@/ui/days';
import { errorIn } from '@/ui/errors';
import { Across, ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { SelectField } from '@/ui/picker';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useClose, useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useForm } from '@/ui/useRecord';
import { accountOptions } from '@/workspaces/finance/options';
import {
  ACCOUNT_TYPES,
  bodyOf,
  FLAG_NAMES,
  FLAGS,
  fetchChart,
  formOf,
  NATURES,
  natureOf,
  saveAccount,
} from '../accounts';
import { Slots } from './slots';

const chartErr = errorIn('mobile.acc3.gl.err');
const typeLabel = (type: string) => codeText('mobile.acc3.acc.type_', type);

async function load(id: string | null) {
  const accounts = await fetchChart();
  return { accounts, account: id === null ? null : await fromList(Promise.resolve(accounts), id) };
}

/** Without an id a new account. */
export function AccountEditor({ id }: { id: string | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/manage/finance/accounting/accounts');
  const leave = useLeave();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post'));
  const record = useForm(
    () => load(id),
    ({ account }) => formOf(account),
    formOf(null),
    {
      errorText: chartErr,
      terms: ({ account }) => (account ? formOf(account) : undefined),
    },
  );
  const { form, set } = record;
  const { account = null, accounts = [] } = record.data ?? {};
  const name = account ? `${account.code} ${account.name}` : t('mobile.fin2.gl.account');
  useHeader({ title: id === null ? t('mobile.acc3.acc.add_account') : name });
  const off = !writes;
  const inUse = account?.in_use === true;
  const isControl = account?.manual_posting === false;

  const save = () =>
    record.act(
      'save',
      () => saveAccount(id, bodyOf(form)),
      (saved) => {
        if (account) return close();
        leave(() =>
          router.replace({ pathname: '/manage/finance/accounting/accounts/[id]', params: { id: String(saved.id) } }),
        );
      },
    );

  const day = { sheet: true, until: '2099-12-31' };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!writes || !form.code.trim() || !form.name.trim()}
    >
      {(isControl || inUse) && (
        <View style={kit.wrap}>
          {isControl && <Pill label={t('mobile.acc3.gl.control_badge')} tone="orange" />}
          {inUse && <Pill label={t('mobile.acc3.gl.in_use_badge')} tone="grey" />}
        </View>
      )}
      <FormSection title={t('mobile.acc3.ui.account_main')}>
        <Field
          required
          label={t('mobile.acc3.acc.code')}
          autoCapitalize="characters"
          autoCorrect={false}
          value={form.code}
          onChangeText={(code) => set({ code })}
          editable={!off && !inUse}
        />
        <SelectField
          captioned
          title={t('mobile.acc3.acc.parent')}
          placeholder={t('mobile.acc3.acc.no_parent')}
          options={[
            { id: null, label: t('mobile.acc3.acc.no_parent') },
            ...accountOptions(accounts.filter((one) => one.id !== account?.id)),
          ]}
          selectedId={form.parent_id}
          onSelect={(parent_id) => set({ parent_id })}
          disabled={off}
        />
        {(['name', 'name_ru', 'name_en'] as const).map((name, i) => (
          <Field
            key={name}
            required={i === 0}
            label={t(
              i === 0 ? 'mobile.acc3.gl.name_az' : i === 1 ? 'mobile.acc3.gl.name_ru' : 'mobile.acc3.gl.name_en',
            )}
            value={form[name]}
            onChangeText={(text) => set({ [name]: text })}
            editable={!off}
          />
        ))}
        {inUse && <Text style={kit.muted}>{t('mobile.acc3.gl.in_use_hint')}</Text>}
      </FormSection>
      <FormSection title={t('mobile.acc3.acc.type')}>
        {inUse || !writes ? (
          <Text style={kit.text}>{typeLabel(form.type)}</Text>
        ) : (
          <ChoiceChips
            options={ACCOUNT_TYPES}
            selected={form.type as (typeof ACCOUNT_TYPES)[number]}
            onSelect={(type) => set(account ? { type } : { type, nature: natureOf(type) })}
            labelOf={typeLabel}
            disabled={off}
          />
        )}
        <ChoiceChips
          label={t('mobile.acc3.gl.nature')}
          options={NATURES}
          selected={form.nature}
          onSelect={(nature) => set({ nature })}
          labelOf={(nature) => t(`mobile.acc3.gl.nature_${nature}`)}
          disabled={off}
        />
        <Across>
          <DayField
            {...day}
            label={t('mobile.acc3.gl.active_from')}
            value={form.active_from}
            after="1990-01-01"
            onChange={(active_from) => set({ active_from })}
          />
          <DayField
            {...day}
            label={t('mobile.acc3.gl.active_to')}
            value={form.active_to}
            after={form.active_from ? addDays(form.active_from, -1) : '1990-01-01'}
            onChange={(active_to) => set({ active_to })}
          />
        </Across>
        {writes && (form.active_from || form.active_to) && (
          <Tap role="link" disabled={off} onPress={() => set({ active_from: '', active_to: '' })}>
            <Text style={kit.link}>{t('mobile.acc3.ui.clear_dates')}</Text>
          </Tap>
        )}
      </FormSection>
      <FormSection title={t('mobile.acc3.ui.flags')}>
        {FLAG_NAMES.filter((flag) => account || flag !== 'active').map((flag) => (
          <ToggleRow
            key={flag}
            title={t(FLAGS[flag])}
            value={form[flag]}
            onChange={(on) => set({ [flag]: on })}
            disabled={off}
          />
        ))}
      </FormSection>
      <Slots slots={form.slots} onChange={(slots) => set({ slots })} writes={writes} disabled={off} />
      {account && (
        <Button
          look="soft"
          leads
          icon="card-text-outline"
          label={t('mobile.acc3.gl.open_account_card')}
          onPress={() =>
            router.navigate({ pathname: '/manage/finance/accounting/account/[id]', params: { id: account.id } })
          }
        />
      )}
    </FormScreen>
  );
}
