import { useTranslation } from 'react-i18next';
import { tell } from '@/ui/dialog';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { partyErr } from '@/workspaces/finance/errors';
import { addPartyBankAccount, type PartyType } from '@/workspaces/finance/parties';
import { useWritesParties } from '@/workspaces/finance/party/rights';
import { currencyCode } from '@/workspaces/finance/place/rules';

const START = { iban: '', bank: '', swift: '', currency: 'AZN', usual: false };

type Party = { type: PartyType; id: string };

export default function PartyBankAccountScreen() {
  const { type, id } = useParams<Party>();
  return <BankAccountForm key={id} type={type} id={id} />;
}

function BankAccountForm({ type, id }: Party) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/manage/finance/counterparties/[type]/[id]', params: { type, id } });
  const writes = useWritesParties();
  const record = useForm<never, typeof START>(null, () => START, START, { errorText: partyErr });
  const { form, set } = record;
  const iban = form.iban.replace(/\s/g, '');

  const save = () => {
    const body = {
      iban,
      bank_name: form.bank.trim() || null,
      swift: form.swift.trim() || null,
      currency_code: form.currency,
      is_default: form.usual,
    };
    return record.act(
      'save',
      () => addPartyBankAccount(type, id, body),
      () => {
        tell(t('mobile.fin2.cp.bank_saved'));
        close();
      },
    );
  };
  const capitals = { autoCapitalize: 'characters', autoCorrect: false } as const;
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!writes || !iban || form.currency.length !== 3}
    >
      <FormSection
        icon="bank-outline"
        title={t('mobile.fin2.cp.bank_new')}
        subtitle={t('mobile.fin2.cp.bank_change_hint')}
      >
        <Field
          {...capitals}
          required
          label="IBAN"
          placeholder="AZ00XXXX00000000000000000000"
          value={form.iban}
          onChangeText={(text) => set({ iban: text.toUpperCase() })}
        />
        <Field label={t('mobile.fin2.cp.bank')} value={form.bank} onChangeText={(bank) => set({ bank })} />
        <Field
          {...capitals}
          label="SWIFT"
          maxLength={11}
          value={form.swift}
          onChangeText={(text) => set({ swift: text.toUpperCase() })}
        />
        <Field
          {...capitals}
          label={t('mobile.fin2.cp.currency')}
          maxLength={3}
          value={form.currency}
          onChangeText={(text) => set({ currency: currencyCode(text) })}
        />
        <ToggleRow title={t('mobile.fin2.cp.default')} value={form.usual} onChange={(usual) => set({ usual })} />
      </FormSection>
    </FormScreen>
  );
}
