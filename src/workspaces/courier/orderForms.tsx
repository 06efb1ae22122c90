import { useTranslation } from 'react-i18next';
import { i18n } from '@/i18n/i18n';
import { RemoteImage } from '@/platform/remoteImage';
import { Button } from '@/ui/button';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RadioLine } from '@/ui/tickBox';
import { type DeliveryOrder, RETURN_REASONS } from './calls';
import { isPrepaid } from './order';

export type Delivery = { payment: 'cash' | 'card'; receiver: string; photo: { uri: string; base64: string } | null };
export type Return = { code: (typeof RETURN_REASONS)[number] | null; text: string };

/** The server keeps the reason as an Azerbaijani text, whatever the courier reads. */
export const reasonOf = ({ code, text }: Return): string =>
  code === 'other' ? text.trim() : code ? i18n.t(`mobile.route.reason_${code}`, { lng: 'az' }) : '';

type FormProps<T> = {
  value: T;
  onChange: (value: T) => void;
  busy: boolean;
  onConfirm: () => Promise<unknown>;
  onCancel: () => void;
};

export function DeliveryForm({
  order,
  value,
  onChange,
  onPhoto,
  busy,
  onConfirm,
  onCancel,
}: FormProps<Delivery> & { order: DeliveryOrder; onPhoto: () => Promise<void> }) {
  const { t } = useTranslation();
  const prepaid = isPrepaid(order);
  return (
    <FormSection icon="package-variant-closed-check" title={t('mobile.courier.delivered')}>
      {!prepaid && (
        <>
          <ChoiceChips
            label={t('mobile.courier.how_paid')}
            options={['cash', 'card'] as const}
            selected={value.payment}
            onSelect={(payment) => onChange({ ...value, payment })}
            labelOf={(one) => t(`delivery.pay_${one}`)}
          />
          <Pair label={t('mobile.route.amount_received')} value={money(order.amount_to_collect)} bold="both" />
        </>
      )}
      <Field
        label={t('mobile.route.receiver')}
        placeholder={t('mobile.route.receiver_ph')}
        value={value.receiver}
        onChangeText={(receiver) => onChange({ ...value, receiver })}
        maxLength={120}
      />
      <FieldLabel>{t('mobile.courier.photo_optional')}</FieldLabel>
      {value.photo && <RemoteImage uri={value.photo.uri} style={{ height: 200, borderRadius: 12, flex: undefined }} />}
      <Button
        look="soft"
        icon="camera-outline"
        label={t(value.photo ? 'mobile.courier.photo_retake' : 'mobile.courier.photo')}
        onPress={onPhoto}
      />
      <Button
        size="l"
        busy={busy}
        label={t(prepaid ? 'delivery.delivered_prepaid' : 'mobile.courier.confirm_delivered')}
        onPress={onConfirm}
      />
      <Button look="line" label={t('mobile.ui.cancel')} onPress={onCancel} />
    </FormSection>
  );
}

export function ReturnForm({ value, onChange, busy, onConfirm, onCancel }: FormProps<Return>) {
  const { t } = useTranslation();
  return (
    <FormSection icon="keyboard-return" title={t('delivery.return_reason')} subtitle={t('mobile.courier.goods_stay')}>
      <Panel gap={0}>
        {RETURN_REASONS.map((code) => (
          <RadioLine
            key={code}
            label={t(`mobile.route.reason_${code}`)}
            on={value.code === code}
            onPress={() => onChange({ ...value, code })}
          />
        ))}
      </Panel>
      {value.code === 'other' && (
        <Field
          accessibilityLabel={t('delivery.return_reason')}
          placeholder={t('delivery.reason_other_ph')}
          value={value.text}
          onChangeText={(text) => onChange({ ...value, text })}
          maxLength={500}
          multiline
        />
      )}
      <Button
        size="l"
        tone="red"
        busy={busy}
        disabled={!reasonOf(value)}
        label={t('mobile.courier.confirm_returned')}
        onPress={onConfirm}
      />
      <Button look="line" label={t('mobile.ui.cancel')} onPress={onCancel} />
    </FormSection>
  );
}
