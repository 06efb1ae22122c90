import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { addDays } from '@/ui/days';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MonthCalendar } from '@/ui/monthCalendar';
import { kit } from '@/ui/styles';
import { type ReorderCustomer, snoozeReorder } from '@/workspaces/manager/orderControl';
import { type Change, OfCustomer } from '@/workspaces/manager/orderControl/form';

const CHOICES = ['1', '2', '3', 'date'] as const;

function SnoozeForm({ customer, change }: { customer: ReorderCustomer; change: Change }) {
  const { t } = useTranslation();
  const { customer_id: id, today } = customer;
  const { record, may, save, close } = change;
  const [choice, setChoice] = useState<(typeof CHOICES)[number] | null>(null);
  const [date, setDate] = useState('');
  const [reason, setReason] = useState('');
  const end = choice === 'date' ? date : choice && addDays(today, Number(choice));
  const snooze = () =>
    save(() =>
      snoozeReorder(id, {
        ...(choice === 'date' ? { until: date } : { days: Number(choice) }),
        reason: reason.trim() || undefined,
      }),
    );

  return (
    <FormScreen
      saveLabel={t('mobile.oc.snooze')}
      onSave={snooze}
      record={record}
      disabled={!may || !end}
      secondaryLabel={t('common.cancel')}
      onSecondary={close}
    >
      <Text style={kit.heading}>{customer.name}</Text>
      <FormSection icon="bell-sleep-outline" title={t('mobile.oc.snooze')} subtitle={t('mobile.oc.snooze_hint')}>
        <ChoiceChips
          options={CHOICES}
          selected={choice}
          onSelect={setChoice}
          labelOf={(one) =>
            one === 'date' ? t('mobile.oc.pick_date') : t('mobile.oc.for_days', { count: Number(one) })
          }
        />
        {choice === 'date' && (
          <MonthCalendar after={today} until={addDays(today, 90)} value={date} onChange={setDate} />
        )}
        {end ? <Text style={kit.strong}>{t('mobile.oc.until_date', { date: fmtDate(end) })}</Text> : null}
      </FormSection>
      <FormSection>
        <Field
          label={t('mobile.oc.reason')}
          placeholder={t('mobile.oc.reason_ph')}
          value={reason}
          onChangeText={setReason}
          maxLength={500}
          multiline
        />
      </FormSection>
    </FormScreen>
  );
}

export default function SnoozeScreen() {
  return (
    <OfCustomer perm="order_control.postpone">
      {(customer, change) => <SnoozeForm customer={customer} change={change} />}
    </OfCustomer>
  );
}
