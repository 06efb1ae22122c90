import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchBanks } from '@/core/company/moneyPlaces';
import { hasPerm, useAuthStore } from '@/core/session';
import { inAzOrder } from '@/ui/azOrder';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { Across, ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { DecimalField, DigitField } from '@/ui/numberField';
import { isBadNumber } from '@/ui/numbers';
import { type PickerOption, SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { fetchCreditCategories, fetchCreditPartner, saveCreditPartner } from './calls';
import { creditErr } from './errors';
import {
  bankOptions,
  categoryOptions,
  newPartner,
  newTariff,
  partnerBody,
  partnerDraft,
  type TariffRow,
  tariffAsSent,
} from './partner';

const ONCE = { focus: false };
const none = () => [];

/** A new credit partner, or the one with this id. */
export function PartnerForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/credit/partners');
  const { data: banks } = useFresh(() => fetchBanks().catch(none), ONCE);
  const { data: all } = useFresh(() => fetchCreditCategories().catch(none), ONCE);
  const categories = categoryOptions(inAzOrder(all ?? [], ({ name }) => name));
  const edits = useAuthStore((session) => hasPerm(session.claims, 'credit.setup'));
  const record = useForm(id ? () => fetchCreditPartner(id) : null, partnerDraft, newPartner(), {
    errorText: creditErr,
    rows: { tariffs: tariffAsSent },
  });
  const { form, set } = record;

  const submit = () => {
    if (isBadNumber(...form.tariffs.map(({ pct }) => pct))) return record.refuse(t('mobile.crm2.bad_number'));
    return record.act('save', () => saveCreditPartner(id, partnerBody(form)), close);
  };
  const change = (key: string, fields: Partial<TariffRow>) =>
    set({ tariffs: form.tariffs.map((row) => (row.key === key ? { ...row, ...fields } : row)) });
  return (
    <FormScreen
      saveLabel={t('mobile.kredit4.save')}
      onSave={submit}
      record={record}
      disabled={!edits || !form.name.trim()}
    >
      {!edits && <Notice tone="orange" text={t('mobile.inv2.no_permission')} />}
      <FormSection
        icon="bank-outline"
        title={t('mobile.kredit4.partners.section')}
        subtitle={t('mobile.kredit4.partners.section_sub')}
      >
        <Field
          label={t('mobile.kredit4.partners.name')}
          required
          autoFocus={!id}
          maxLength={120}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <ChoiceChips
          label={t('mobile.kredit4.partners.kind')}
          options={['bokt', 'bank'] as const}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`mobile.kredit4.kind.${kind}`)}
        />
        <DigitField
          label={t('mobile.kredit4.partners.pay_days')}
          most={3}
          value={form.pay_days}
          onChange={(pay_days) => set({ pay_days })}
        />
        <SelectField
          captioned
          title={t('mobile.kredit4.partners.bank')}
          icon="bank-outline"
          options={[{ id: null, label: t('mobile.kredit4.pay.pick') }, ...bankOptions(banks ?? [], record.data)]}
          selectedId={form.cash_location_id}
          onSelect={(cash_location_id) => set({ cash_location_id })}
        />
        <ToggleRow
          title={t('mobile.kredit4.partners.active')}
          value={form.active}
          onChange={(active) => set({ active })}
        />
      </FormSection>
      <FormSection
        icon="percent-outline"
        title={t('mobile.kredit4.tariffs.title')}
        subtitle={t('mobile.kredit4.tariffs.hint')}
      >
        {form.tariffs.length === 0 && <Text style={kit.muted}>{t('mobile.kredit4.tariffs.empty')}</Text>}
        {form.tariffs.map((row, i) => (
          <Tariff
            key={row.key}
            n={i + 1}
            row={row}
            categories={categories}
            onChange={(fields) => change(row.key, fields)}
            onRemove={() => set({ tariffs: form.tariffs.filter((one) => one !== row) })}
          />
        ))}
        <Button
          look="soft"
          icon="plus"
          label={t('mobile.kredit4.tariffs.add')}
          onPress={() => set({ tariffs: [...form.tariffs, newTariff()] })}
        />
      </FormSection>
    </FormScreen>
  );
}

type TariffProps = {
  n: number;
  row: TariffRow;
  categories: PickerOption[];
  onChange: (fields: Partial<TariffRow>) => void;
  onRemove: () => void;
};

function Tariff({ n, row, categories, onChange, onRemove }: TariffProps) {
  const { t } = useTranslation();
  const now = useToday();
  return (
    <View style={[s.tariff, row.valid_from > now && s.later]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{t('mobile.kredit4.tariffs.row', { n })}</Text>
        <Tap onPress={onRemove}>
          <Text style={[kit.link, { color: colors.danger }]}>{t('mobile.kredit4.tariffs.remove')}</Text>
        </Tap>
      </View>
      <SelectField
        captioned
        title={t('mobile.kredit4.tariffs.category')}
        options={[{ id: null, label: t('mobile.kredit4.tariffs.all_others') }, ...categories]}
        selectedId={row.category_id || null}
        onSelect={(category) => onChange({ category_id: category ?? '' })}
      />
      <Across>
        <DigitField
          label={t('mobile.kredit4.tariffs.term')}
          most={2}
          helper={t('mobile.kredit4.month_short')}
          value={row.term_months}
          onChange={(term_months) => onChange({ term_months })}
        />
        <DecimalField
          label={t('mobile.kredit4.tariffs.pct')}
          comma="first"
          decimals={2}
          placeholder="0"
          helper="%"
          value={row.pct}
          onChange={(pct) => onChange({ pct })}
        />
      </Across>
      <DateField
        label={t('mobile.kredit4.tariffs.valid_from')}
        value={row.valid_from}
        onChange={(day) => onChange({ valid_from: day || now })}
      />
    </View>
  );
}

const s = StyleSheet.create({
  tariff: { ...kit.card, borderRadius: 14, padding: 12, gap: 10 },
  later: { backgroundColor: '#F0F7FF' }, // has not started yet
});
