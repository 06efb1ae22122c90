import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { Field, noAutofill } from '@/ui/form';
import { BACK, Keypad } from '@/ui/keypad';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { requestManagerApproval, verifyReturnPasscode } from './till';

/** Whether the sheet is still there: one that was closed while it asked drops the answer. */
function useOpen() {
  const open = useRef(false);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);
  return open;
}

type ApprovalProps = {
  visible: boolean;
  /** What the manager must have the right to. */
  perm: string;
  reason?: string;
  /** Gets the consent, which serves for one request. */
  onApproved: (token: string) => void;
  onClose: () => void;
};

/** A manager agrees on the cashier's phone, with his own number and PIN. */
export function ManagerApprovalSheet({ visible, perm, reason, onApproved, onClose }: ApprovalProps) {
  const { t } = useTranslation();
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.pos2.approval.title')}
      sub={reason ?? t('mobile.pos2.approval.default_reason')}
      onClose={onClose}
    >
      <Approval perm={perm} onApproved={onApproved} onClose={onClose} />
    </BottomSheet>
  );
}

const refused = (e: unknown) =>
  errorText(e, { keys: (code) => [`mobile.pos2.approval.err.${code}`], none: 'mobile.pos2.offline_error' });

function Approval({ perm, onApproved, onClose }: Omit<ApprovalProps, 'visible' | 'reason'>) {
  const { t } = useTranslation();
  const [phone, setPhone] = useState('');
  const [pin, setPin] = useState('');
  const { busy, error, run } = useAction(refused);
  const open = useOpen();
  const approve = () =>
    run('approve', async () => {
      const token = await requestManagerApproval(phone, pin, perm);
      if (!open.current) return;
      onApproved(token);
      onClose();
    });
  return (
    <>
      <Field
        {...noAutofill}
        label={t('mobile.pos2.approval.phone')}
        value={phone}
        onChangeText={setPhone}
        keyboardType="phone-pad"
        placeholder="+994 50 123 45 67"
        autoFocus
      />
      <Field
        {...noAutofill}
        label={t('mobile.pos2.approval.pin')}
        value={pin}
        onChangeText={setPin}
        keyboardType="number-pad"
        secureTextEntry
      />
      <SheetFoot>
        {error && <ErrorLine text={error} />}
        <Button
          size="l"
          spin="label"
          label={t('mobile.pos2.approval.approve')}
          disabled={phone.trim() === '' || pin === ''}
          busy={busy !== null}
          onPress={approve}
        />
      </SheetFoot>
    </>
  );
}

// ---------------------------------------------------------------- the company's return passcode

type PasscodeProps = {
  visible: boolean;
  /** Gets the passcode once the server has found it right. The caller then hides the sheet. */
  onVerified: (passcode: string) => void;
  onClose: () => void;
};

export function PasscodeSheet({ visible, onVerified, onClose }: PasscodeProps) {
  const { t } = useTranslation();
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.pos2.passcode.title')}
      sub={t('mobile.pos2.passcode.hint')}
      onClose={onClose}
    >
      <Passcode onVerified={onVerified} />
    </BottomSheet>
  );
}

const MOST = 8;
const wrong = (e: unknown) =>
  errorText(e, { status: { 403: 'mobile.pos2.passcode.incorrect' }, none: 'mobile.pos2.offline_error' });

function Passcode({ onVerified }: Pick<PasscodeProps, 'onVerified'>) {
  const { t } = useTranslation();
  const [digits, setDigits] = useState('');
  const { busy, error, setError, run } = useAction(wrong);
  const open = useOpen();
  const press = (key: string) => {
    if (busy) return;
    setError(null);
    setDigits((typed) => (key === BACK ? typed.slice(0, -1) : (typed + key).slice(0, MOST)));
  };
  const verify = async () => {
    const right = await run('verify', () => verifyReturnPasscode(digits));
    if (!open.current) return;
    if (right) onVerified(digits);
    else setDigits('');
  };
  return (
    <>
      <View style={s.dots} accessible accessibilityLabel={`${digits.length} / ${MOST}`}>
        {Array.from({ length: MOST }, (_, i) => (
          <View key={i} style={[s.dot, i < digits.length && s.filled]} />
        ))}
      </View>
      {error && (
        <View style={s.error}>
          <ErrorLine text={error} />
        </View>
      )}
      <Keypad onKey={press} disabled={busy !== null} />
      <SheetFoot>
        <Button
          size="l"
          spin="label"
          label={t('mobile.pos2.passcode.verify')}
          disabled={digits === ''}
          busy={busy !== null}
          onPress={verify}
        />
      </SheetFoot>
    </>
  );
}

const s = StyleSheet.create({
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 12, paddingVertical: 8 },
  dot: { width: 14, height: 14, borderRadius: 7, borderWidth: 1.5, borderColor: colors.textMuted },
  filled: { backgroundColor: colors.primary, borderColor: colors.primary },
  error: { alignItems: 'center' },
});
