import { useState } from 'react';
import { fetchEmployees } from '@/core/company/employees';
import { joined } from '@/ui/format';
import type { PickerOption } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';
import { fetchWoCustomers, type WoPerson } from '../writeoffs';
import type { PersonKind } from './form';

const ONCE = { focus: false };

/** Whom a write-off can be for: each list is loaded when its kind is chosen for the first time. */
export function usePeople(kind: PersonKind) {
  const [asked, setAsked] = useState<readonly PersonKind[]>([]);
  if (kind !== 'nobody' && !asked.includes(kind)) setAsked([...asked, kind]);
  const employees = useFresh(asked.includes('employee') ? fetchEmployees : null, ONCE);
  const customers = useFresh(asked.includes('customer') ? fetchWoCustomers : null, ONCE);
  return kind === 'customer' ? customers : employees;
}

/** Who is active, and the one chosen. */
export const personOptions = (people: readonly WoPerson[], chosen: string | null): PickerOption[] =>
  people
    .filter(({ id, active }) => active !== false || id === chosen)
    .map(({ id, name, phone }) => ({ id, label: joined(name, phone) || '—' }));
