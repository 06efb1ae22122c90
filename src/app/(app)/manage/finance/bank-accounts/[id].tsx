import { useTranslation } from 'react-i18next';
import { fetchPostableAccounts } from '@/core/company/ledgerAccounts';
import {
  deactivateCashLocation,
  fetchCashLocations,
  type MoneyNode,
  saveCashLocation,
} from '@/core/company/moneyPlaces';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask, tell } from '@/ui/dialog';
import { errorIn } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { ListField, orNone } from '@/ui/listField';
import { fromList } from '@/ui/listRecordForm';
import { withOwn } from '@/ui/picker';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { accountOptions } from '@/workspaces/finance/options';
import { currencyCode } from '@/workspaces/finance/place/rules';

const bankErr = errorIn('mobile.fin2.ba.err', 'mobile.fin2.err');
const loadAccounts = orNone(async () => (await fetchPostableAccounts()).filter((one) => one.type === 'asset'));

type Account = MoneyNode & { account_id?: string | null };
const EMPTY = { name: '', currency: 'AZN', iban: '', bank: '', swift: '', account: null as string | null };
const toForm = ({ name, currency_code, iban, bank_name, swift, account_id }: Account): typeof EMPTY => ({
  name,
  currency: currency_code || 'AZN',
  iban: iban ?? '',
  bank: bank_name ?? '',
  swift: swift ?? '',
  account: account_id ?? null,
});

export default function BankAccountScreen() {
  const { id } = useParams<{ id?: string }>();
  return <AccountForm key={id} id={id === 'new' ? undefined : id} />;
}

function AccountForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/bank-accounts');
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'cash.write'));
  const record = useForm(id ? () => fromList<Account>(fetchCashLocations(), id) : null, toForm, EMPTY, {
    errorText: bankErr,
  });
  const { data: account, form, set } = record;
  const accounts = useFresh(loadAccounts, { focus: false });
  useHeader({ title: t(id ? 'mobile.fin2.ba.edit_title' : 'mobile.fin2.ba.create_title') });
  const { name, currency, iban, bank, swift } = form;

  const done = (text: string) => () => {
    tell(text);
    close();
  };
  const save = () => {
    const body = {
      kind: 'bank' as const,
      name: name.trim(),
      currency_code: currency,
      iban: iban.replace(/\s/g, '') || null,
      bank_name: bank.trim() || null,
      swift: swift.trim() || null,
      account_id: form.account,
    };
    return record.act('save', () => saveCashLocation(id ?? null, body), done(t('mobile.fin2.ba.saved')));
  };
  const deactivate = async ({ id, name }: Account) => {
    const title = t('mobile.fin2.ba.deactivate');
    if (await ask({ title, message: name, yes: title, no: t('mobile.fin2.back'), danger: true }))
      await record.act('deactivate', () => deactivateCashLocation(id), done(t('mobile.fin2.ba.deactivated')));
  };
  const capitals = { autoCapitalize: 'characters', autoCorrect: false } as const;
  const usual = { id: null, label: t('mobile.fin2.ba.gl_account_default') };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!writes || !name.trim() || currency.length !== 3}
      onDelete={account?.active && writes ? () => deactivate(account) : undefined}
      deleteLabel={t('mobile.fin2.ba.deactivate')}
      deleteIcon="cancel"
    >
      <FormSection icon="bank-outline" title={account?.name ?? t('mobile.fin2.ba.create_title')}>
        <Field
          required
          label={t('mobile.fin2.ba.col_name')}
          value={name}
          onChangeText={(text) => set({ name: text })}
        />
        <Field
          {...capitals}
          required
          label={t('mobile.fin2.ba.col_currency')}
          maxLength={3}
          value={currency}
          onChangeText={(text) => set({ currency: currencyCode(text) })}
        />
        <Field
          {...capitals}
          label="IBAN"
          placeholder="AZ00XXXX00000000000000000000"
          value={iban}
          onChangeText={(text) => set({ iban: text.toUpperCase() })}
        />
        <Field label={t('mobile.fin2.cp.bank')} value={bank} onChangeText={(text) => set({ bank: text })} />
        <Field
          {...capitals}
          label="SWIFT"
          maxLength={11}
          value={swift}
          onChangeText={(text) => set({ swift: text.toUpperCase() })}
        />
        <ListField
          list={accounts}
          captioned
          title={t('mobile.fin2.ba.gl_account')}
          icon="book-outline"
          placeholder={usual.label}
          options={[usual, ...withOwn(accountOptions(accounts.data), form.account)]}
          selectedId={form.account}
          onSelect={(chosen) => set({ account: chosen })}
        />
      </FormSection>
    </FormScreen>
  );
}
