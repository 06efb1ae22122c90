import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateField } from '@/ui/dateField';
import { DayField } from '@/ui/dayField';
import { addDays, today } from '@/ui/days';
import { Across, ChoiceChips, Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DigitField, MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadMoney, numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import {
  CONTRACT_KINDS,
  type Contract,
  type ContractInput,
  fetchContract,
  LIMIT_ACTIONS,
  SETTLEMENT_LEVELS,
  saveContract,
} from '@/workspaces/finance/contracts';
import { partyErr } from '@/workspaces/finance/errors';
import { fetchCounterparty, type PartyType } from '@/workspaces/finance/parties';
import { useWritesParties } from '@/workspaces/finance/party/rights';
import { currencyCode } from '@/workspaces/finance/place/rules';

type Party = { type: PartyType; id: string };

export default function ContractScreen() {
  const { id, party_type, party_id = '' } = useParams<{ id?: string; party_type?: string; party_id?: string }>();
  const type = party_type === 'supplier' ? 'supplier' : 'customer';
  return <ContractForm key={id} id={id === 'new' ? undefined : id} given={{ type, id: party_id }} />;
}

type Form = Omit<ContractInput, 'party_type' | 'party_id' | 'payment_days' | 'valid_from' | 'valid_to'> & {
  [field in 'payment_days' | 'valid_from' | 'valid_to' | 'amount_limit' | 'notes']: string;
};
const startOf = (party: PartyType): Form => ({
  number: '',
  contract_date: today(),
  kind: party === 'customer' ? 'sale' : 'purchase',
  currency_code: 'AZN',
  payment_days: '',
  valid_from: '',
  valid_to: '',
  amount_limit: '',
  limit_action: 'warn',
  settlement_level: 'document',
  status: 'active',
  notes: '',
});
const toForm = (contract: Contract): Form => {
  const start = startOf(contract.party_type);
  return {
    number: contract.number ?? '',
    contract_date: contract.contract_date || start.contract_date,
    kind: contract.kind ?? start.kind,
    currency_code: contract.currency_code || start.currency_code,
    payment_days: dec(contract.payment_days),
    valid_from: contract.valid_from ?? '',
    valid_to: contract.valid_to ?? '',
    amount_limit: dec(contract.amount_limit),
    limit_action: contract.limit_action ?? start.limit_action,
    settlement_level: contract.settlement_level ?? start.settlement_level,
    status: contract.status ?? start.status,
    notes: contract.notes ?? '',
  };
};

/** `given`: whose contract a new one is. */
function ContractForm({ id, given }: { id?: string; given: Party }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/counterparties');
  const writes = useWritesParties();
  const record = useForm(id ? () => fetchContract(id) : null, toForm, startOf(given.type), { errorText: partyErr });
  const { data: contract, form, set } = record;
  const party: Party = contract ? { type: contract.party_type, id: contract.party_id } : given;
  const { data: name } = useFresh(party.id ? async () => (await fetchCounterparty(party.type, party.id)).name : null, {
    focus: false,
    question: party.id,
  });
  const off = !writes;
  useHeader({
    title: id ? `${t('mobile.fin2.cp.contract')} ${contract?.number ?? ''}`.trim() : t('mobile.fin2.cp.new_contract'),
  });

  const save = () => {
    const number = form.number.trim();
    if (!number) return record.refuse(t('mobile.fin2.cp.number_required'));
    const body = {
      ...form,
      number,
      party_type: party.type,
      party_id: party.id,
      notes: form.notes.trim() || null,
      valid_from: form.valid_from || null,
      valid_to: form.valid_to || null,
      payment_days: form.payment_days ? Number(form.payment_days) : null,
      amount_limit: dotted(form.amount_limit) || null,
    };
    return record.act('save', () => saveContract(id ?? null, body), close);
  };
  const limit = numberOf(contract?.amount_limit);
  const state = contract?.limit_state;
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!writes || !party.id || isBadMoney(form.amount_limit)}
    >
      {name && <Text style={kit.muted}>{name}</Text>}
      {contract && (
        <Panel gap={4}>
          <Pair bold="both" label={t('mobile.fin2.cp.debt')} value={money(contract.used)} />
          {limit > 0 && <Pair label={t('mobile.fin2.cp.limit')} value={money(limit)} />}
          {state && state !== 'ok' && (
            <Pill
              tone={state === 'exceeded' ? 'red' : 'orange'}
              label={t(`mobile.fin2.cp.limit_${state}`, { pct: numberOf(contract.usage_pct) })}
            />
          )}
        </Panel>
      )}
      <FormSection icon="file-sign" title={t('mobile.fin2.cp.contract')}>
        <Field
          required
          autoCapitalize="characters"
          label={t('mobile.fin2.cp.number')}
          value={form.number}
          onChangeText={(number) => set({ number })}
          editable={!off}
        />
        <DateField
          sheet
          required
          label={t('mobile.fin2.cp.date')}
          value={form.contract_date}
          onChange={(contract_date) => set({ contract_date })}
          disabled={off}
        />
        <ChoiceChips
          label={t('mobile.fin2.cp.kind')}
          options={CONTRACT_KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(one) => t(`mobile.fin2.cp.kind_${one}`)}
          disabled={off}
        />
        <Across>
          <Field
            autoCapitalize="characters"
            autoCorrect={false}
            maxLength={3}
            label={t('mobile.fin2.cp.currency')}
            value={form.currency_code}
            onChangeText={(text) => set({ currency_code: currencyCode(text) })}
            editable={!off}
          />
          <DigitField
            label={t('mobile.fin2.cp.payment_days')}
            value={form.payment_days}
            onChange={(payment_days) => set({ payment_days })}
            editable={!off}
          />
        </Across>
        <DateField
          sheet
          clearable
          label={t('mobile.fin2.cp.valid_from')}
          value={form.valid_from}
          onChange={(valid_from) => set({ valid_from })}
          disabled={off}
        />
        <DayField
          sheet
          clear
          label={t('mobile.fin2.cp.valid_to')}
          value={form.valid_to}
          after={form.valid_from ? addDays(form.valid_from, -1) : '2000-01-01'}
          until="2099-12-31"
          opens={form.valid_from || today()}
          onChange={(valid_to) => set({ valid_to })}
          disabled={off}
        />
        <ChoiceChips
          label={t('mobile.fin2.cp.settlement_level')}
          options={SETTLEMENT_LEVELS}
          selected={form.settlement_level}
          onSelect={(settlement_level) => set({ settlement_level })}
          labelOf={(one) => t(`mobile.fin2.cp.settle_${one}`)}
          disabled={off}
        />
        <MoneyField
          label={t('mobile.fin2.cp.amount_limit')}
          placeholder="—"
          value={form.amount_limit}
          onChange={(amount_limit) => set({ amount_limit })}
          editable={!off}
        />
        <ChoiceChips
          label={t('mobile.fin2.cp.limit_action')}
          options={LIMIT_ACTIONS}
          selected={form.limit_action}
          onSelect={(limit_action) => set({ limit_action })}
          labelOf={(one) => t(`mobile.fin2.cp.limit_${one}`)}
          disabled={off}
        />
        <ChoiceChips
          label={t('mobile.fin2.cp.status')}
          options={['active', 'closed'] as const}
          selected={form.status}
          onSelect={(status) => set({ status })}
          labelOf={(one) => t(`mobile.fin2.cp.contract_${one}`)}
          disabled={off}
        />
        <Field
          multiline
          label={t('mobile.fin2.cp.notes')}
          value={form.notes}
          onChangeText={(notes) => set({ notes })}
          editable={!off}
        />
      </FormSection>
      <Text style={kit.muted}>{t('mobile.fin2.cp.contract_hint')}</Text>
    </FormScreen>
  );
}
