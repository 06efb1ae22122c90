import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { kit } from '@/ui/styles';

type Props = {
  reason: string;
  onReason: (reason: string) => void;
  /** Which of the two is on its way. */
  busy: 'approve' | 'reject' | string | null;
  onApprove: () => void | Promise<unknown>;
  /** Gets the reason, which is never empty. */
  onReject: (reason: string) => void | Promise<unknown>;
};

/** The owner's answer to a salesperson who asks. No needs a reason. */
export function Decision({ reason, onReason, busy, onApprove, onReject }: Props) {
  const { t } = useTranslation();
  const why = reason.trim();
  return (
    <>
      <Field
        placeholder={t('salesA.reject_reason')}
        accessibilityLabel={t('salesA.reject_reason')}
        value={reason}
        onChangeText={onReason}
      />
      <View style={kit.row}>
        <Button
          look="soft"
          tone="red"
          label={t('salesA.reject')}
          busy={busy === 'reject'}
          disabled={why === '' || busy !== null}
          onPress={() => onReject(why)}
          style={kit.fill}
        />
        <Button
          label={t('salesA.approve')}
          busy={busy === 'approve'}
          disabled={busy !== null}
          onPress={onApprove}
          style={kit.fill}
        />
      </View>
    </>
  );
}
