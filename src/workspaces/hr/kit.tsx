import type { ComponentProps, ReactNode } from 'react';
import type { Employee } from '@/core/company/employees';
import { joined, money } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { withOwn } from '@/ui/picker';
import { type Hidden, useStaff } from './employees';

/** An amount that this user may not see comes as nothing. */
export const HIDDEN = '****';
export const mask = (amount: Hidden | undefined) => (amount == null ? HIDDEN : money(amount));

/** How a rate is written. */
export const fourDecimals = (n: unknown) => (n === null || n === undefined || n === '' ? '—' : Number(n).toFixed(4));

export const staffLabel = ({ name, employee_no }: Pick<Employee, 'name' | 'employee_no'>) => joined(name, employee_no);

type Props = Omit<ComponentProps<typeof ListField>, 'list' | 'options' | 'selectedId' | 'onSelect' | 'captioned'> & {
  /** The id; the empty text for nobody. */
  value: string;
  onChange: (id: string) => void;
  /** What "nobody" is called, where that can be chosen. */
  none?: string;
  /** Who is offered. */
  only?: (one: Employee) => boolean;
  /** The name of the chosen one, should the list lack them. */
  own?: string | null;
  /** Offers those who have left, too. */
  formerToo?: boolean;
};

/** Chooses somebody of the staff. */
export function StaffField({ value, onChange, none, only, own, formerToo, ...field }: Props) {
  const staff = useStaff(formerToo);
  const all = staff.data ?? [];
  const options = (only ? all.filter(only) : all).map((one) => ({ id: one.id, label: staffLabel(one) }));
  return (
    <ListField
      icon="account-outline"
      placeholder={none ?? '—'}
      {...field}
      list={staff}
      captioned
      options={[...(none === undefined ? [] : [{ id: null, label: none }]), ...withOwn(options, value, own)]}
      selectedId={value || (none === undefined ? undefined : null)}
      onSelect={(id) => onChange(id ?? '')}
    />
  );
}

type PageProps<T> = {
  /** Says what is asked for, so it stays whatever comes. */
  head: ReactNode;
  record: {
    data: T | null;
    error: string | null;
    refreshing: boolean;
    reload: (pull?: boolean) => Promise<unknown>;
  };
  foot?: ReactNode;
  children: (data: T) => ReactNode;
};

/** What a year or an employee has, below the choice of them. */
export function PageBelow<T>({ head, record, foot, children }: PageProps<T>) {
  const { data, error, refreshing, reload } = record;
  return (
    <PageScroll error={data && error} refreshing={refreshing} onRefresh={() => reload(true)} foot={foot}>
      {head}
      {data === null ? <PageState inline error={error} onRetry={() => reload()} /> : children(data)}
    </PageScroll>
  );
}
