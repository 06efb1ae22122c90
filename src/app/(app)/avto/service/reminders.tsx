import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { ListFrame } from '@/ui/listFrame';
import { useFresh } from '@/ui/useFresh';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { ReminderCard } from '@/workspaces/avto/service/reminderCard';
import { fetchReminders, type ReminderStatus } from '@/workspaces/avto/servicePlan';

/** The cars that are due for a service again. */
export default function ServiceReminders() {
  const { t } = useTranslation();
  const [status, setStatus] = useState<ReminderStatus>('open');
  const { data, error, refreshing, reload } = useFresh(() => fetchReminders(status), {
    question: status,
    errorText: avtoErr,
  });
  return (
    <ListFrame
      items={data}
      keyOf={(reminder) => reminder.id}
      row={(reminder) => <ReminderCard reminder={reminder} reload={reload} />}
      error={error}
      errorAbove
      empty={t('svcA.no_reminders')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <AvtoTabs active="reminders" />
          <ChipSet<ReminderStatus>
            tabs
            look="segment"
            options={['open', 'sent', 'all']}
            value={status}
            onChange={setStatus}
            labelOf={(one) => (one === 'all' ? t('mobile.avto.f_all') : t(`svcA.rs_${one}`))}
          />
        </>
      }
    />
  );
}
