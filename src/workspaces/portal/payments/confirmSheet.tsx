import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { confirmPortalPayment, fetchPortalPayments, type PortalPayment } from '@/core/portal';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDateTime, money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useRowAction } from '@/ui/useRecord';
import { portalError } from '../shared';
import { methodLabel } from './methodLabel';

const termsOf = ({ amount, method, status }: PortalPayment) => JSON.stringify([Number(amount), method, status]);

type Props = {
  payment: PortalPayment | null;
  /** Loads the payments again. */
  reload: () => unknown;
  onConfirmed: (now: PortalPayment | null | undefined) => void;
  onClose: () => void;
};

/** The customer says whether he has really handed this money over. */
export function ConfirmSheet({ payment, reload, onConfirmed, onClose }: Props) {
  const { t } = useTranslation();
  const { busy, refusal, refuse, act } = useRowAction(reload, {
    title: '',
    row: payment ?? {},
    errorText: portalError,
    still: async (signal) => {
      const now = (await fetchPortalPayments('all', signal)).find(({ id }) => id === payment?.id);
      return !!now && !!payment && termsOf(now) === termsOf(payment);
    },
  });
  const { id, status = 'pending' } = payment ?? {};
  useEffect(() => {
    if (id) refuse(null); // that was about another payment
  }, [id, refuse]);
  const waits = status === 'pending';
  useEffect(() => {
    if (waits) return;
    tell(t(status === 'confirmed' ? 'mobile.common.booked.there' : 'mobile.common.changed'));
    onClose();
  }, [waits, status, t, onClose]);
  const close = () => {
    if (!busy) onClose(); // he would not learn what has come of it
  };
  return (
    <BottomSheet visible={payment !== null && waits} title={t('portal.pay_dialog_title')} onClose={close}>
      {payment && (
        <>
          <Pair label={t('portal.expeditor')} value={payment.expeditor_name} none="—" />
          <Pair label={t('portal.amount')} value={money(payment.amount)} bold="both" />
          <Pair label={t('portal.method')} value={methodLabel(payment.method)} />
          <Pair label={t('portal.date')} value={fmtDateTime(payment.date)} />
          <Pair label={t('portal.document')} value={payment.doc_ref} none="—" />
          <Text style={kit.muted}>{t('portal.pay_dialog_note')}</Text>
          {refusal && <ErrorLine text={refusal} />}
          <SheetFoot>
            <Button
              label={t('portal.pay_yes')}
              size="l"
              busy={busy !== null}
              onPress={() => act('confirm', () => confirmPortalPayment(payment.id), onConfirmed)}
            />
          </SheetFoot>
        </>
      )}
    </BottomSheet>
  );
}
