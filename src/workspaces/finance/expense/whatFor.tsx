import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { fetchExpenseCategories } from '@/core/company/expenseCategories';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { addDays, dmy, today } from '@/ui/days';
import { ChoiceChips, FormSection } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { MonthCalendar } from '@/ui/monthCalendar';
import { MoneyField } from '@/ui/numberField';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { type FormProps, VAT_RATES } from './form';

const DAYS = ['today', 'yesterday', 'other_day'] as const;
const CATEGORIES = '/manage/admin/expense-categories';

/** What the money was spent on: the day, the category, the amount and its VAT. */
export function WhatFor({ form, set, draft }: FormProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const runsCategories = useAuthStore(({ claims }) => hasPerm(claims, 'admin.config'));
  const categories = useFresh(fetchExpenseCategories);
  return (
    <FormSection icon="receipt-text-outline" title={t('mobile.expense.what')}>
      <DayChoice form={form} set={set} />
      <ListField
        list={categories}
        title={t('mobile.expense.category')}
        captioned
        options={withOwn(
          [
            { id: null, label: t('mobile.expense.no_category') },
            ...(categories.data ?? []).map(({ id, name }) => ({ id, label: name })),
          ],
          draft?.category_id,
          draft?.category_name,
        )}
        selectedId={form.category}
        onSelect={(category) => set({ category })}
        placeholder={t('mobile.expense.pick')}
      />
      {runsCategories && (
        <View style={kit.wrap}>
          <Button
            size="s"
            look="soft"
            icon="plus"
            label={t('mobile.expense.new_category')}
            leads
            onPress={() => router.navigate(`${CATEGORIES}/new`)}
          />
          <Button
            size="s"
            look="soft"
            icon="shape-outline"
            label={t('mobile.expense.manage_categories')}
            leads
            onPress={() => router.navigate(CATEGORIES)}
          />
        </View>
      )}
      <MoneyField
        label={t('mobile.expense.amount')}
        required
        minus
        placeholder="0.00"
        value={form.amount}
        onChange={(amount) => set({ amount })}
      />
      <ChoiceChips
        label={t('mobile.expense.vat')}
        options={VAT_RATES}
        selected={form.vat}
        onSelect={(vat) => set({ vat })}
        labelOf={(rate) => t(`mobile.expense.vat_${rate === '0' ? 'none' : rate}`)}
      />
    </FormSection>
  );
}

function DayChoice({ form, set }: Omit<FormProps, 'draft'>) {
  const { t } = useTranslation();
  const now = useToday();
  const day = form.date || now;
  const of = { today: now, yesterday: addDays(now, -1) };
  const [open, setOpen] = useState(() => !!form.date && ![today(), addDays(today(), -1)].includes(form.date));
  // What is paid later can't have been due before.
  const pick = (date: string) => set({ date, due: form.due && form.due < date ? date : form.due });
  const label = `${t('mobile.expense.date')}: ${dmy(day)}`;
  return (
    <>
      <ChoiceChips
        label={label}
        options={DAYS}
        selected={open ? 'other_day' : DAYS.find((one) => one !== 'other_day' && of[one] === day)}
        onSelect={(one) => {
          setOpen(one === 'other_day');
          if (one !== 'other_day') pick(of[one]);
        }}
        labelOf={(one) => t(`mobile.expense.${one}`)}
      />
      {open && <MonthCalendar after={addDays(now, -367)} until={now} value={day} onChange={pick} />}
    </>
  );
}
