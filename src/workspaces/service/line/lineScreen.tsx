import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { svcErr } from '../errors';
import { type Right, useRights } from '../order/rules';

/** The form of a new line. `save` adds it and goes back to the card. */
export function useLine<F extends object>(order: string, start: F) {
  const line = useForm(null, () => start, start, { errorText: svcErr });
  const close = useClose({ pathname: '/service/work-orders/[id]', params: { id: order } });
  return { ...line, save: (send: () => Promise<unknown>) => line.act('save', send, close) };
}

type Props = {
  line: Omit<ReturnType<typeof useLine<object>>, 'set' | 'form'>;
  right: Right;
  /** Something that it can't do without is not there yet. */
  waits?: boolean;
  onSave: () => unknown;
  children: ReactNode;
};

/** Who may not add such a line can't save it, however he came here. */
export function LineScreen({ line, right, waits, onSave, children }: Props) {
  const { t } = useTranslation();
  const may = useRights();
  return (
    <FormScreen
      record={line}
      saveLabel={t('mobile.svc2.add')}
      disabled={!may[right] || waits}
      onSave={async () => onSave()}
    >
      {children}
    </FormScreen>
  );
}
