/*
 * Lets the user choose a delivery day by chip or calendar. The parent owns the day through `value`
 * and `onChange`; only whether the calendar is open lives here.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { addDays } from '@/ui/days';
import { ChoiceChips } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { MonthCalendar } from '@/ui/monthCalendar';
import { SectionLabel } from '@/ui/rows';
import { useToday } from '@/ui/useDay';

const AHEAD = 90; // days

type Props = {
  /** The date of the order. */
  from: string;
  value: string | null;
  onChange: (day: string) => void;
};

/** When the goods are brought. Until somebody chooses, an order is due on its own date. */
export function DeliveryDateField({ from, value, onChange }: Props) {
  const { t } = useTranslation();
  const today = useToday();
  const tomorrow = addDays(today, 1);
  // Read on the first render only; afterwards `pick` alone opens or closes the calendar.
  const [other, setOther] = useState(value !== null && value !== today && value !== tomorrow);
  const start = from || today;
  // Sorting as text puts the later day second, which needs year-month-day strings: 2024-05-10 and
  // 2024-05-12 give 2024-05-12.
  const [, earliest] = [start, today].sort();
  const shown = value ?? start;
  const caption = `${t('mobile.field.order_delivery_date')}: ${fmtDate(shown)}`;
  // With no choice and an order date three days ahead, no chip is selected.
  const chosen = other ? 'other' : shown === today ? 'today' : shown === tomorrow ? 'tomorrow' : null;
  const pick = (day: 'today' | 'tomorrow' | 'other') => {
    setOther(day === 'other');
    // 'other' reports nothing yet; the old value stands until a calendar day is picked.
    if (day !== 'other') onChange(day === 'today' ? today : tomorrow);
  };
  return (
    <>
      <SectionLabel>{caption}</SectionLabel>
      <ChoiceChips
        options={earliest === today ? (['today', 'tomorrow', 'other'] as const) : (['tomorrow', 'other'] as const)}
        selected={chosen}
        onSelect={pick}
        labelOf={(day) => t(`mobile.field.order_delivery_${day}`)}
      />
      {other && (
        <MonthCalendar
          after={addDays(earliest, -1)}
          until={addDays(today, AHEAD)}
          value={[shown, earliest].sort()[1]}
          onChange={onChange}
        />
      )}
    </>
  );
}
