import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Across, ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { useFill } from '@/ui/useFill';
import { type ReorderCustomer, saveReorderSettings } from '@/workspaces/manager/orderControl';
import { Gaps } from '@/workspaces/manager/orderControl/customerParts';
import { type Change, OfCustomer } from '@/workspaces/manager/orderControl/form';
import {
  alertDays,
  type IntervalForm,
  intervalChanges,
  intervalForm,
  REPEATS,
} from '@/workspaces/manager/orderControl/rules';

const digits = (text: string) => text.replace(/\D/g, '');

/** What the form would come to, in days of the calendar. */
function Explanation({ last, form }: { last: string | null; form: IntervalForm }) {
  const { t } = useTranslation();
  const days = alertDays(last, form);
  if (!days) return <Notice tone="grey" text={t(last ? 'custreorder.invalid' : 'mobile.oc.explain_no_order')} />;
  const { expected, alert, repeats } = days;
  const inDays = (count: number) => t('custreorder.days', { count });
  return (
    <Notice
      tone="purple"
      text={t('mobile.oc.live_explain', {
        last: fmtDate(days.last),
        n: inDays(days.n),
        expected: fmtDate(expected),
        grace: inDays(days.grace),
        alert: fmtDate(alert),
      })}
    >
      <Text style={kit.muted}>
        {repeats.length > 0
          ? t('mobile.oc.live_repeat', { dates: repeats.map(fmtDate).join(', ') })
          : t('mobile.oc.live_once')}
      </Text>
    </Notice>
  );
}

function Interval({ customer, change }: { customer: ReorderCustomer; change: Change }) {
  const { t } = useTranslation();
  const { customer_id: id, gaps, suggested_interval: suggested } = customer;
  const { record, may, save } = change;
  const { form, set, showMine } = useFill(customer, intervalForm, intervalForm(customer), false, { yields: true });
  const changes = intervalChanges(form);

  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={() => (changes ? save(() => saveReorderSettings(id, changes)) : record.refuse(t('custreorder.invalid')))}
      record={{ ...record, showMine }}
      disabled={!may}
      onDelete={
        may && customer.settings.interval_days
          ? () => save(() => saveReorderSettings(id, { interval_days: null }))
          : undefined
      }
      deleteLabel={t('custreorder.clear')}
      deleteIcon="calendar-remove-outline"
    >
      <Text style={kit.heading}>{customer.name}</Text>
      <FormSection icon="chart-timeline-variant" title={t('mobile.oc.gaps')}>
        <Gaps gaps={gaps.slice(-6)} />
        {suggested ? (
          <View style={kit.row}>
            <Text style={[kit.text, kit.fill]}>{t('custreorder.suggestion', { count: suggested })}</Text>
            <Button
              label={t('custreorder.apply')}
              look="soft"
              size="s"
              onPress={() => set({ interval: String(suggested), suggested: String(suggested) })}
            />
          </View>
        ) : (
          <Text style={kit.muted}>{t('mobile.oc.no_gaps')}</Text>
        )}
      </FormSection>
      <FormSection icon="calendar-sync" title={t('custreorder.card_title')}>
        <Across>
          <Field
            label={t('custreorder.interval_label')}
            placeholder="10"
            keyboardType="number-pad"
            maxLength={2}
            value={form.interval}
            onChangeText={(text) => set({ interval: digits(text), suggested: '' })}
          />
          <Field
            label={t('custreorder.tolerance_label')}
            keyboardType="number-pad"
            maxLength={2}
            value={form.grace}
            onChangeText={(text) => set({ grace: digits(text) })}
          />
        </Across>
      </FormSection>
      <FormSection icon="bell-outline" title={t('custreorder.recipients')} subtitle={t('mobile.oc.recipients_hint')}>
        <ToggleRow title={t('custreorder.alert_on')} value={form.alerts} onChange={(alerts) => set({ alerts })} />
        <ToggleRow title={t('custreorder.r_manager')} value={form.manager} onChange={(manager) => set({ manager })} />
        <ToggleRow
          title={t('custreorder.r_expeditor')}
          value={form.expeditor}
          onChange={(expeditor) => set({ expeditor })}
        />
        <ChoiceChips
          label={t('mobile.oc.repeat')}
          options={REPEATS}
          selected={form.repeat}
          onSelect={(repeat) => set({ repeat })}
          labelOf={(one) =>
            one === 'once' ? t('mobile.oc.repeat_once') : t('mobile.oc.repeat_every', { count: Number(one) })
          }
        />
      </FormSection>
      <Explanation last={customer.last_order_date} form={form} />
    </FormScreen>
  );
}

export default function IntervalScreen() {
  return (
    <OfCustomer perm="customers.reorder.edit" terms={intervalForm}>
      {(customer, change) => <Interval customer={customer} change={change} />}
    </OfCustomer>
  );
}
