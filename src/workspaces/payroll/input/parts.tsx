import type { ReactElement, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { monthLabel } from '@/ui/days';
import { ErrorLine } from '@/ui/errorLine';
import { FormSection } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import type { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';

/** Of each tab: what stands above it. */
export type TabProps = { tabs: ReactNode };

/** Who enters these amounts, and who decides what becomes of them. */
export function usePayrollRights() {
  const runs = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.run'));
  const approves = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.approve'));
  return { runs, approves };
}

/** "Mart 2026" for 2026-03; a month that is written otherwise stays so. */
export const monthText = (month: string, language: string) =>
  /^\d{4}-\d\d$/.test(month) ? monthLabel(`${month}-01`, language) : month;

/** A list to which its own form adds: it loads again after each action. */
export type Entries<R> = ReturnType<typeof useRecord<R[]>>;

type ListProps<R> = { of: Entries<R>; head: ReactNode; row: (one: R) => ReactElement };

export function EntryList<R extends { id: string }>({ of, head, row }: ListProps<R>) {
  const { t } = useTranslation();
  return (
    <ListFrame
      items={of.data}
      keyOf={(one) => one.id}
      row={row}
      head={head}
      error={of.error}
      errorAbove
      empty={t('mobile.hr2.x.empty')}
      refreshing={of.refreshing}
      onRefresh={() => of.reload(true)}
    />
  );
}

type FormProps = {
  to: Pick<Entries<unknown>, 'busy' | 'sending' | 'refusal'>;
  title: string;
  ready: boolean;
  onAdd: () => unknown;
  /** Another thing the form does, beside its button. */
  beside?: ReactNode;
  children: ReactNode;
};

/** Adds one to the list below it. */
export function EntryForm({ to, title, ready, onAdd, beside, children }: FormProps) {
  const { t } = useTranslation();
  return (
    <Sending value={to.sending}>
      <FormSection icon="plus" title={title}>
        {children}
        {to.refusal ? <ErrorLine text={to.refusal} /> : null}
        {beside}
        <Button
          label={t('mobile.hr2.x.add')}
          size="l"
          busy={to.busy === 'add'}
          disabled={!ready}
          onPress={async () => onAdd()}
        />
      </FormSection>
    </Sending>
  );
}
