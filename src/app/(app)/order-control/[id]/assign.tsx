import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { inAzOrder } from '@/ui/azOrder';
import { errorText, notDone } from '@/ui/errors';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { RadioMark } from '@/ui/tickBox';
import { useFresh } from '@/ui/useFresh';
import { fetchAssignExpeditors } from '@/workspaces/customers/customers';
import { assignReorderToExpeditor, type ReorderCustomer } from '@/workspaces/manager/orderControl';
import { type Change, OfCustomer } from '@/workspaces/manager/orderControl/form';

const refusal = (e: unknown, action?: string) =>
  errorText(e, {
    keys: (code) => (['no_expeditor', 'bad_expeditor'].includes(code) ? [`mobile.oc.${code}`] : []),
    none: notDone(action),
  });

function AssignForm({ customer, change }: { customer: ReorderCustomer; change: Change }) {
  const { t } = useTranslation();
  const { customer_id: id, expeditor_id: own, expeditor_name } = customer;
  const { record, may, save, close } = change;
  const [chosen, choose] = useState(own);
  const [note, setNote] = useState('');
  const list = useFresh(fetchAssignExpeditors, { focus: false });
  const others = (list.data ?? [])
    .filter((one) => one.is_active && one.id !== own)
    .map((one) => ({ id: one.id, label: one.name || one.phone || '—' }));
  const choices = [
    ...(own ? [{ id: own, label: t('mobile.oc.own_expeditor', { name: expeditor_name || '?' }) }] : []),
    ...inAzOrder(others, (one) => one.label),
  ];
  const send = () =>
    save(async () => {
      if (!chosen) return;
      const to = chosen === own ? expeditor_name : (list.data?.find((one) => one.id === chosen)?.name ?? null);
      await assignReorderToExpeditor({
        customer: id,
        to,
        body: { expeditor_id: chosen, note: note.trim() || undefined },
      });
    });

  return (
    <FormScreen
      saveLabel={t('mobile.oc.send')}
      onSave={send}
      record={record}
      disabled={!may || !chosen}
      secondaryLabel={t('common.cancel')}
      onSecondary={close}
    >
      <Text style={kit.heading}>{customer.name}</Text>
      <FormSection
        icon="account-arrow-right-outline"
        title={t('mobile.oc.assign')}
        subtitle={t('mobile.oc.assign_hint')}
      >
        <View>
          <FieldLabel>{t('mobile.oc.f_expeditor')}</FieldLabel>
          {choices.length === 0 && !list.busy && <Text style={kit.muted}>{t('mobile.oc.no_expeditor')}</Text>}
          {choices.map(({ id: one, label }) => {
            const on = one === chosen;
            return (
              <Tap key={one} role="radio" on={on} onPress={() => choose(one)} style={s.choice}>
                <RadioMark on={on} />
                <Text style={[kit.text, kit.fill, on && s.on]}>{label}</Text>
              </Tap>
            );
          })}
          {list.error && <PageState inline error={list.error} onRetry={async () => list.reload()} />}
        </View>
      </FormSection>
      <FormSection>
        <Field
          label={t('mobile.oc.note')}
          placeholder={t('mobile.oc.note_ph')}
          value={note}
          onChangeText={setNote}
          maxLength={500}
          multiline
        />
      </FormSection>
    </FormScreen>
  );
}

export default function AssignScreen() {
  return (
    <OfCustomer perm="customers.reorder.view" errorText={refusal}>
      {(customer, change) => <AssignForm customer={customer} change={change} />}
    </OfCustomer>
  );
}

const s = StyleSheet.create({
  choice: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44, paddingVertical: 6 },
  on: { ...kit.strong, color: colors.primary },
});
