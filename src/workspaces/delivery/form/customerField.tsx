import { useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Field, SearchBox } from '@/ui/form';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { lookupCustomers } from '@/workspaces/customers/lookup';
import { createDeliveryCustomer } from '../customers';
import { deliveryErr } from '../errors';
import { useDeliveryText } from '../text';
import type { FormCustomer, OrderForm } from './orderForm';

type Props = { form: OrderForm; onPick: (customer: FormCustomer) => void; onClear: () => void };
const MOST = 20;

/** Who the delivery is for: found by name or phone, or made on the spot. */
export function CustomerField({ form, onPick, onClear }: Props) {
  const { dl } = useDeliveryText();
  const [typed, setTyped] = useState('');
  const [creating, setCreating] = useState<{ name: string; phone: string } | null>(null);
  const { customer } = form;
  const text = typed.trim();
  const found = useAnswer(
    () => lookupCustomers(text, 'any'),
    !customer && !creating && text.length >= 2 ? text : null,
    {
      keep: true,
    },
  );
  if (customer) {
    return (
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title}>{[customer.name, customer.no].filter(Boolean).join(' · ')}</Text>
          <Text style={kit.muted}>{customer.phone}</Text>
        </View>
        <Button look="soft" label={dl('change')} onPress={onClear} />
      </View>
    );
  }
  if (creating) {
    return (
      <NewCustomer
        form={form}
        start={creating}
        onCancel={() => setCreating(null)}
        onCreated={(made) => {
          setCreating(null);
          onPick(made);
        }}
      />
    );
  }
  const rows = found.error ? [] : found.data?.slice(0, MOST);
  return (
    <>
      <SearchBox placeholder={dl('customer_search_ph')} value={typed} onChangeText={setTyped} />
      {text.length >= 2 && (
        <Panel gap={0} pad={10}>
          {!rows && <ActivityIndicator color={colors.primary} />}
          {rows?.length === 0 && <Text style={kit.muted}>{dl('no_customers')}</Text>}
          {rows?.map((row, i) => (
            <InnerRow
              key={row.customer_id}
              first={i === 0}
              title={row.name}
              sub={[row.phone, row.customer_no].filter(Boolean).join(' · ')}
              onPress={() =>
                onPick({ id: row.customer_id, no: row.customer_no ?? null, name: row.name, phone: row.phone ?? '' })
              }
            />
          ))}
        </Panel>
      )}
      <Button
        look="soft"
        icon="plus"
        label={dl('new_customer')}
        onPress={() => setCreating(/\d{5}/.test(text) ? { name: '', phone: text } : { name: text, phone: '' })}
      />
    </>
  );
}

type NewProps = {
  form: OrderForm;
  start: { name: string; phone: string };
  onCreated: (customer: FormCustomer) => void;
  onCancel: () => void;
};

function NewCustomer({ form, start, onCreated, onCancel }: NewProps) {
  const { dl } = useDeliveryText();
  const made = useForm(null, (typed: typeof start) => typed, start, { errorText: deliveryErr });
  const { name, phone } = made.form;
  const create = () => {
    const address = form.address.trim() || null;
    return made.act('create', () => createDeliveryCustomer(name.trim(), phone.trim(), address, form.pin), onCreated);
  };
  return (
    <>
      <Sending value={made.sending}>
        <Field label={dl('customer_name')} value={name} onChangeText={(text) => made.set({ name: text })} />
        <Field
          label={dl('phone')}
          value={phone}
          onChangeText={(text) => made.set({ phone: text })}
          keyboardType="phone-pad"
        />
      </Sending>
      {made.refusal && <Notice tone="red" text={made.refusal} />}
      <Button
        label={dl('new_customer_add')}
        busy={made.busy !== null}
        disabled={!name.trim() || phone.trim().length < 6}
        onPress={create}
      />
      <Button look="line" label={dl('cancel')} onPress={onCancel} />
    </>
  );
}
