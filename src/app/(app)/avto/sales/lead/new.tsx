import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { isWholePhone } from '@/core/phone';
import { codeText } from '@/i18n/codeText';
import { tell } from '@/ui/dialog';
import { leadsToEarlier } from '@/ui/earlier';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { createLead } from '@/workspaces/avto/leads';
import { PriceField } from '@/workspaces/avto/numbers';
import { BuyerFields } from '@/workspaces/avto/sale/buyer';
import { SaleCarPicker } from '@/workspaces/avto/sale/carPicker';
import { Choice } from '@/workspaces/avto/sale/choice';
import { isUnclearBudget, NEW_LEAD, newLeadOf } from '@/workspaces/avto/sale/leadForm';
import { WhenChips } from '@/workspaces/avto/sale/whenChips';
import { PAY_WISH, SOURCES } from '@/workspaces/avto/salesKit';

export default function NewLeadScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const record = useForm(null, () => NEW_LEAD, NEW_LEAD, { errorText: avtoErr });
  const { form, set } = record;
  const open = (id: string) => leave(() => router.replace(`/avto/sales/lead/${encodeURIComponent(id)}`));
  const save = () =>
    record.act(
      'save',
      () => createLead(newLeadOf(form)).catch(leadsToEarlier(open)),
      (lead) => {
        if ('existing_customer' in lead && lead.existing_customer) tell(t('salesA.existing_customer'));
        open(lead.id);
      },
    );
  return (
    <FormScreen
      record={record}
      saveLabel={t('salesA.new_lead')}
      onSave={save}
      disabled={!isWholePhone(form.phone) || isUnclearBudget(form.budget)}
    >
      <FormSection>
        <BuyerFields value={form} onChange={set} hint={t('salesA.same_phone_hint')} />
        <Choice
          label={t('salesA.source')}
          options={SOURCES}
          value={form.source}
          onChange={(source) => source && set({ source })}
          labelOf={(source) => codeText('salesA.src_', source)}
        />
      </FormSection>
      <FormSection>
        <FieldLabel>{t('salesA.car_in_stock')}</FieldLabel>
        <SaleCarPicker value={form.vehicle} onChange={(car) => set({ vehicle: car?.id ?? null })} />
        {form.vehicle === null && (
          <Field
            label={t('salesA.or_wish')}
            placeholder={t('salesA.wish_ph')}
            value={form.wish}
            onChangeText={(wish) => set({ wish })}
          />
        )}
        <PriceField label={`${t('salesA.budget')}, AZN`} value={form.budget} onChange={(budget) => set({ budget })} />
        <Choice
          clears
          label={t('salesA.payment_wish')}
          options={PAY_WISH}
          value={form.payment_wish}
          onChange={(payment_wish) => set({ payment_wish })}
          labelOf={(wish) => codeText('salesA.pw_', wish)}
        />
        <Field
          label={t('salesA.trade_in_note')}
          value={form.trade_in_note}
          onChangeText={(trade_in_note) => set({ trade_in_note })}
        />
      </FormSection>
      <FormSection>
        <Field
          label={t('salesA.next_action')}
          placeholder={t('salesA.next_action_ph')}
          value={form.next_action}
          onChangeText={(next_action) => set({ next_action })}
        />
        <WhenChips clears label={t('salesA.next_action_at')} value={form.when} onChange={(when) => set({ when })} />
        <Field multiline label={t('avto.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}
