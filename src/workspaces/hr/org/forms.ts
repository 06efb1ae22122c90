import { asFraction, asPercent, dec, isBadAmount, isBadNumber, sendDec } from '@/ui/numbers';
import type {
  Department,
  DepartmentInput,
  Position,
  PositionInput,
  SalaryComponent,
  SalaryComponentInput,
} from '../organisation';

// What the forms of the company's structure hold, and what is sent of it.

export const NEW_DEPARTMENT = { code: '', name: '', parent: null as string | null, centre: '', active: true };
export const departmentForm = (one: Department): typeof NEW_DEPARTMENT => ({
  code: one.code,
  name: one.name,
  parent: one.parent_id,
  centre: one.cost_centre ?? '',
  active: one.active,
});
export const departmentBody = ({ parent, centre, ...form }: typeof NEW_DEPARTMENT): DepartmentInput => ({
  ...form,
  parent_id: parent,
  cost_centre: centre || null,
});

const NO_BAND = { least: '', most: '' };
export const NEW_POSITION = {
  ...{ code: '', title: '', department: null as string | null, headcount: '', active: true },
  ...NO_BAND,
};
export const positionForm = (one: Position): typeof NEW_POSITION => ({
  code: one.code,
  title: one.title,
  department: one.department_id,
  headcount: dec(one.headcount),
  active: one.active,
  least: dec(one.salary_min),
  most: dec(one.salary_max),
});
/** Who doesn't see the salary band sends it as it came. */
export function positionBody(form: typeof NEW_POSITION, now: Position | null, seesPay: boolean): PositionInput {
  const { department, headcount, least, most, ...rest } = form;
  return {
    ...rest,
    department_id: department,
    headcount: headcount === '' ? null : Number(headcount),
    salary_min: seesPay ? sendDec(least) : (now?.salary_min ?? null),
    salary_max: seesPay ? sendDec(most) : (now?.salary_max ?? null),
  };
}

type ComponentForm = Omit<SalaryComponentInput, 'default_amount' | 'default_percent'> & {
  amount: string;
  percent: string;
};
export const NEW_COMPONENT: ComponentForm = {
  ...{ code: '', name: '', kind: 'EARNING', method: 'FIXED_AMOUNT', amount: '', percent: '', active: true },
  ...{ exempt_income_tax: false, exempt_contributions: false, alimony_eligible: true },
};
export const componentForm = ({ id: _, default_amount, default_percent, ...one }: SalaryComponent): ComponentForm => ({
  ...one,
  amount: dec(default_amount),
  percent: asPercent(default_percent),
});
/** Whether the figure that the form shows is none. */
export const isUnreadable = ({ method, amount, percent }: ComponentForm) =>
  method === 'FIXED_AMOUNT' ? isBadAmount(amount) : isBadNumber(percent);
/** Both figures go, whichever counts now; one that is out of sight and unreadable counts as none. */
export const componentBody = ({ amount, percent, ...form }: ComponentForm): SalaryComponentInput => ({
  ...form,
  default_amount: isBadAmount(amount) ? null : sendDec(amount),
  default_percent: isBadNumber(percent) || !percent.trim() ? null : asFraction(percent),
});
