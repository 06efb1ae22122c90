import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FooterButton } from '@/ui/formScreen';

const ARMED = 6000;
const DOUBLE_TAP = 1000;

type Props = {
  /** How many assets would then be missing. */
  pending: number;
  busy: boolean;
  disabled: boolean;
  onClose: () => Promise<unknown>;
};

/** Closes a count for good, so it has to be pressed twice. */
export function CloseButton({ pending, busy, disabled, onClose }: Props) {
  const { t } = useTranslation();
  const [armedAt, setArmedAt] = useState<number | null>(null);
  useEffect(() => {
    if (armedAt === null) return;
    const timer = setTimeout(() => setArmedAt(null), ARMED);
    return () => clearTimeout(timer);
  }, [armedAt]);

  const press = () => {
    const now = Date.now();
    if (armedAt === null) return setArmedAt(now);
    if (now - armedAt >= DOUBLE_TAP) return onClose();
  };
  const armed = armedAt !== null;
  return (
    <FooterButton
      label={armed ? t('fa.cnt.close_confirm', { n: pending }) : t('fa.cnt.close')}
      danger={armed}
      busy={busy}
      disabled={disabled}
      onPress={press}
    />
  );
}
