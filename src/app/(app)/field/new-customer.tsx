import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { TextInput } from 'react-native';
import { addressOf, mapsAvailable } from '@/core/position';
import { useUiHidden } from '@/core/uiLayout';
import { codeText } from '@/i18n/codeText';
import type { LatLng } from '@/platform/position';
import { ask, tell } from '@/ui/dialog';
import { detailOf, errorText } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { joined, NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { SelectField } from '@/ui/picker';
import { PinMap } from '@/ui/pinMap';
import { useAnswer } from '@/ui/useAnswer';
import { useClose, useLeave } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { BAKU_DISTRICTS } from '@/workspaces/customers/districts';
import { normalPhone, requestCustomer } from '@/workspaces/field/newCustomer';
import { type CustomerRequestInput, fetchCustomerRequestMode } from '@/workspaces/field/requests';

type Params = Partial<
  Record<'name' | 'phone' | 'contact' | 'address' | 'tax_id' | 'note' | 'district' | 'from', string>
>;
type Match = { name?: string | null; address?: string | null; reasons?: string[] | null };

/** Asks the office for a new customer, or creates one where the company lets its agents do that. */
export default function NewCustomerRequest() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose('/field/customers');
  const hidden = useUiHidden('customer');
  const given = useParams<Params>();
  const [form, setForm] = useState({
    name: given.name ?? '',
    phone: given.phone ?? '+994',
    contact: given.contact ?? '',
    address: given.address ?? '',
    taxId: given.tax_id ?? '',
    note: given.note ?? '',
    district: given.district || null,
  });
  const [pin, setPin] = useState<LatLng | null>(null);
  const phone = useRef<TextInput>(null);
  const places = useRef(0);
  const approval = useAnswer(fetchCustomerRequestMode, 'mode', { wait: 0 }).data ?? true;
  const record = useRecord(null, { errorText: refusalText });
  const set = (change: Partial<typeof form>) => setForm((old) => ({ ...old, ...change }));

  /** The address of the pin stands in the field unless somebody has written one. */
  const place = async (at: LatLng) => {
    setPin(at);
    const turn = ++places.current;
    if (form.address.trim()) return;
    const address = await addressOf(at);
    if (!address || turn !== places.current) return;
    setForm((old) => (old.address.trim() ? old : { ...old, address }));
  };

  const openCustomer = (id: string) => leave(() => router.replace(`/field/${encodeURIComponent(id)}`));

  const submit = async (confirmed = false): Promise<void> => {
    const name = form.name.trim();
    if (!name) return record.refuse(t('mobile.field.cr_need_name'));
    const number = normalPhone(form.phone);
    if (!number) return record.refuse(t('mobile.field.cr_need_phone'));
    const request: CustomerRequestInput = {
      name,
      phone: number,
      contact_person: form.contact.trim() || null,
      address: form.address.trim() || null,
      tax_id: form.taxId.trim() || null,
      note: form.note.trim() || null,
      latitude: pin?.latitude.toFixed(6) ?? null,
      longitude: pin?.longitude.toFixed(6) ?? null,
      district: form.district,
      ...(given.from && { resubmit_of: given.from }),
      ...(confirmed && { confirm_similar: true }),
    };
    const then: { ask?: (() => Promise<unknown>) | null } = {};
    const send = async () => {
      try {
        return { answer: await requestCustomer(request) };
      } catch (e) {
        then.ask = questionAbout(e);
        if (!then.ask) throw e;
      }
    };
    await record.act('send', send, (sent) => {
      if (!sent) return;
      const { answer } = sent;
      if (answer?.status === 'approved' && answer.customer_id) {
        tell(t('mobile.field.cr_created'), name);
        return openCustomer(answer.customer_id);
      }
      if (answer) tell(t('mobile.field.cr_sent'), t('mobile.field.cr_sent_body'));
      else tell(t('mobile.field.cr_queued'), t('mobile.field.cr_queued_body'));
      close();
    });
    await then.ask?.();
  };

  /** What the agent can decide about a customer who is there already. */
  const questionAbout = (e: unknown) => {
    const { code, existing_id, existing_name, matches } = detailOf(e);
    if (code === 'duplicate_phone' && existing_id) {
      return async () => {
        const open = await ask({
          title: t('mobile.field.cr_dup_phone'),
          message: String(existing_name ?? ''),
          yes: t('mobile.field.cr_open'),
          no: t('common.close'),
        });
        if (open) openCustomer(String(existing_id));
      };
    }
    if (code === 'possible_duplicates' && Array.isArray(matches) && matches.length > 0) {
      return async () => {
        const another = await ask({
          title: t('mobile.field.cr_similar'),
          message: (matches as Match[]).map(matchText).join('\n'),
          yes: t(approval ? 'mobile.field.cr_send_anyway' : 'mobile.field.cr_create_anyway'),
          no: t('mobile.field.cr_back'),
        });
        if (another) await submit(true);
      };
    }
    return null;
  };

  return (
    <FormScreen
      saveLabel={t(approval ? 'mobile.field.cr_submit' : 'mobile.field.cr_create')}
      onSave={() => submit()}
      record={record}
    >
      <FormSection
        icon="storefront-outline"
        title={t('mobile.field.cr_business')}
        subtitle={t(approval ? 'mobile.field.cr_hint' : 'mobile.field.cr_hint_direct')}
      >
        <Field
          required
          label={t('custreq.f.name')}
          value={form.name}
          onChangeText={(name) => set({ name })}
          returnKeyType="next"
          submitBehavior="submit"
          onSubmitEditing={() => phone.current?.focus()}
        />
        <Field
          ref={phone}
          required
          label={t('custreq.f.phone')}
          value={form.phone}
          onChangeText={(text) => set({ phone: text })}
          keyboardType="phone-pad"
          placeholder="+994 50 123 45 67"
        />
        <Field
          label={t('custreq.f.contact_person')}
          value={form.contact}
          onChangeText={(contact) => set({ contact })}
        />
        <Field
          label={t('custreq.f.tax_id')}
          value={form.taxId}
          onChangeText={(taxId) => set({ taxId })}
          keyboardType="number-pad"
        />
      </FormSection>
      <FormSection
        icon="map-marker-outline"
        title={t('mobile.field.pin_title')}
        subtitle={hidden('field.map_pin') || !mapsAvailable ? undefined : t('mobile.field.pin_hint')}
      >
        {!hidden('field.map_pin') && <PinMap value={pin} onChange={place} />}
        <Field label={t('custreq.f.address')} value={form.address} onChangeText={(address) => set({ address })} />
        {!hidden('field.region') && (
          <SelectField
            captioned
            title={t('customers.district')}
            placeholder={form.district ?? NONE}
            options={[{ id: null, label: NONE }, ...BAKU_DISTRICTS.map((one) => ({ id: one, label: one }))]}
            selectedId={form.district}
            onSelect={(district) => set({ district })}
          />
        )}
      </FormSection>
      {!hidden('field.notes') && (
        <FormSection>
          <Field multiline label={t('custreq.note')} value={form.note} onChangeText={(note) => set({ note })} />
        </FormSection>
      )}
    </FormScreen>
  );
}

const matchText = ({ name, address, reasons }: Match) =>
  joined(name || NONE, address, reasons?.map((code) => codeText('mobile.field.cr_why_', code)).join(', '));

const refusalText = (e: unknown) =>
  errorText(e, {
    keys: (code) =>
      code === 'duplicate_phone'
        ? ['mobile.field.cr_dup_phone_other']
        : code === 'duplicate_request'
          ? ['mobile.field.cr_dup_request']
          : [],
    values: ({ doc_no }) => ({ doc: doc_no ?? '' }),
    none: 'mobile.field.cr_not_kept',
  });
