import { useTranslation } from 'react-i18next';
import { Field, FormSection } from './form';

type ReasonProps = { value: string; onChange: (text: string) => void; disabled?: boolean };

/** Why something that was booked is taken back or put right. */
export function ReasonSection({ value, onChange, disabled }: ReasonProps) {
  const { t } = useTranslation();
  return (
    <FormSection icon="comment-text-outline" title={t('apc.reason')}>
      <Field
        accessibilityLabel={t('apc.reason')}
        required
        value={value}
        onChangeText={onChange}
        placeholder={t('apc.reason_ph')}
        maxLength={1000}
        multiline
        editable={!disabled}
      />
    </FormSection>
  );
}
