import { dec, groups, now, type Row, round2, sum } from '../kit';

// Who has how many days of leave. Every day comes and goes by a movement, and a balance is the sum of its movements:
//
//   leave.write({ employee_id, leave_type_id, year, tx_type: 'LEAVE_TAKEN', amount: -5, source_ref: request.request_no });
//   leave.left(employee, type, year); leave.balances(employee, year);
//
// The kinds of movement are those that the screens have texts for.

export type Leave = ReturnType<typeof makeLeave>;

type Movement = {
  employee_id: string;
  leave_type_id: string;
  year: number;
  tx_type: string;
  /** Above 0 it adds days. */
  amount: number;
  effective_date?: string;
  source_ref?: string | null;
  source_type?: string | null;
  notes?: string | null;
};
/** What stands in each column of a balance; those that take days away are shown without a sign. */
const COLUMNS: Record<string, [sign: 1 | -1, ...kinds: string[]]> = {
  entitlement_days: [1, 'OPENING', 'ENTITLEMENT', 'ACCRUAL', 'EXPIRY'],
  carried_forward_days: [1, 'CARRY_FORWARD'],
  adjustment_days: [1, 'ADJUSTMENT'],
  used_days: [-1, 'LEAVE_TAKEN', 'LEAVE_CANCELLED'],
  reserved_days: [-1, 'RESERVATION', 'RESERVATION_RELEASE'],
  compensated_days: [-1, 'ENCASHMENT', 'ENCASHMENT_REVERSAL'],
};

export function makeLeave(tables: Record<string, Row[]>) {
  tables.leaveMovements = [];
  const of = (employee: string, type?: string | null, year?: number) =>
    tables.leaveMovements.filter(
      (one) =>
        one.employee_id === employee &&
        (!type || one.leave_type_id === type) &&
        (year === undefined || one.year === year),
    );
  const left = (employee: string, type: string, year: number) =>
    round2(sum(of(employee, type, year), (one) => one.amount));

  return {
    of,
    left,
    write(movement: Movement) {
      if (movement.amount === 0) return;
      const { employee_id, leave_type_id, year, amount } = movement;
      tables.leaveMovements.push({
        id: `leave ${tables.leaveMovements.length + 1}`,
        effective_date: now().slice(0, 10),
        source_ref: null,
        source_type: null,
        notes: null,
        ...movement,
        available_after: round2(left(employee_id, leave_type_id, year) + amount),
      });
    },
    /** A row for each kind of leave and year that has movements. */
    balances: (employee: string, year?: number): Row[] =>
      groups(of(employee, null, year), (one) => `${one.leave_type_id} ${one.year}`).map(([key, rows]) => {
        const type = tables.leaveTypes.find((one) => one.id === rows[0].leave_type_id) as Row;
        const columns = Object.entries(COLUMNS).map(([name, [sign, ...kinds]]) => {
          const own = rows.filter((one) => kinds.includes(one.tx_type));
          return [name, dec(sign * sum(own, (one) => one.amount) + 0)];
        });
        return {
          id: `${employee} ${key}`,
          leave_type_id: type.id,
          leave_type_name: type.name,
          leave_type_color: type.color,
          year: rows[0].year,
          ...Object.fromEntries(columns),
          available: dec(sum(rows, (one) => one.amount)),
          entitlement_basis: rows.find((one) => ['ENTITLEMENT', 'OPENING'].includes(one.tx_type))?.notes ?? null,
        };
      }),
    /** From which years so many days are taken: the oldest with something left first, and the rest from `year`. */
    portions(employee: string, type: string, days: number, year: number, oldestFirst: boolean) {
      let rest = days;
      const years = [...new Set(of(employee, type).map((one): number => one.year))].filter((one) => one < year).sort();
      const earlier = oldestFirst
        ? years.flatMap((one) => {
            const there = left(employee, type, one);
            const taken = Math.min(rest, there);
            if (taken <= 0) return [];
            rest = round2(rest - taken);
            return [{ year: one, days: taken, available_before: there, available_after: round2(there - taken) }];
          })
        : [];
      if (rest === 0) return earlier;
      const there = left(employee, type, year);
      return [...earlier, { year, days: rest, available_before: there, available_after: round2(there - rest) }];
    },
  };
}
