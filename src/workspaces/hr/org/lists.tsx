import { useRouter } from 'expo-router';
import type { ReactElement, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Pair } from '@/ui/pair';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { useStaffRights } from '../employee/rights';
import { hrErr } from '../errors';
import { mask } from '../kit';
import { OpeningCard } from '../openingCard';
import {
  type Department,
  deleteDepartment,
  deletePosition,
  fetchDepartments,
  fetchPositions,
  fetchSalaryComponents,
  type Position,
  type SalaryComponent,
} from '../organisation';

type Tab = { head: ReactNode };
type Form = 'department' | 'position' | 'component';

/** Shows them all; who may change them adds one and opens its form. */
export function Departments({ head }: Tab) {
  const { writes } = useStaffRights();
  const list = useFresh(fetchDepartments, { errorText: hrErr });
  const all = list.data ?? [];
  return (
    <Frame
      head={head}
      list={list}
      rows={list.data}
      adds={writes && 'department'}
      row={(one) => <DepartmentCard of={one} all={all} edits={writes} reload={list.reload} />}
    />
  );
}

const loadPositions = async () => {
  const [positions, departments] = await Promise.all([fetchPositions(), fetchDepartments()]);
  return { positions, departments };
};
export function Positions({ head }: Tab) {
  const { writes, seesPay } = useStaffRights();
  const list = useFresh(loadPositions, { errorText: hrErr });
  const departments = list.data?.departments ?? [];
  return (
    <Frame
      head={head}
      list={list}
      rows={list.data?.positions ?? null}
      adds={writes && 'position'}
      row={(one) => (
        <PositionCard of={one} departments={departments} edits={writes} seesPay={seesPay} reload={list.reload} />
      )}
    />
  );
}

export function Components({ head }: Tab) {
  const { t } = useTranslation();
  const { pays } = useStaffRights();
  const list = useFresh(fetchSalaryComponents, { errorText: hrErr });
  return (
    <Frame
      head={
        <>
          {head}
          <Text style={kit.muted}>{t('mobile.hr2.w.components_hint')}</Text>
        </>
      }
      list={list}
      rows={list.data}
      adds={pays && 'component'}
      row={(one) => <ComponentCard of={one} edits={pays} />}
    />
  );
}

type FrameProps<R> = {
  head: ReactNode;
  list: Pick<ReturnType<typeof useFresh>, 'error' | 'refreshing' | 'reload'>;
  rows: readonly R[] | null;
  /** The form of a new one, for those who may add it. */
  adds: Form | false;
  row: (one: R) => ReactElement;
};

function Frame<R extends { id: string }>({ head, list, rows, adds, row }: FrameProps<R>) {
  const { t } = useTranslation();
  return (
    <ListFrame
      items={rows}
      keyOf={(one) => one.id}
      row={row}
      head={
        <>
          {head}
          {adds && <AddButton label={t('mobile.hr2.x.add')} to={`/manage/hr/org/${adds}`} />}
        </>
      }
      error={list.error}
      errorAbove
      empty={t('mobile.hr2.x.empty')}
      refreshing={list.refreshing}
      onRefresh={() => list.reload(true)}
    />
  );
}

function useOpen(form: Form, id: string, edits: boolean) {
  const router = useRouter();
  return edits ? () => router.navigate({ pathname: `/manage/hr/org/${form}`, params: { id } }) : undefined;
}

type CardProps<R> = { of: R; edits: boolean };
type Kept = { reload: () => unknown };

const departmentName = (departments: readonly Department[], id: string | null) =>
  departments.find((one) => one.id === id)?.name ?? '—';

type DepartmentProps = CardProps<Department> & Kept & { all: readonly Department[] };

function DepartmentCard({ of, all, edits, reload }: DepartmentProps) {
  const { t } = useTranslation();
  const open = useOpen('department', of.id, edits);
  return (
    <OpeningCard
      title={of.name}
      right={of.code}
      dim={!of.active}
      onPress={open}
      foot={edits && <Delete row={of} remove={deleteDepartment} reload={reload} />}
    >
      <Pair label={t('mobile.hr2.w.parent')} value={departmentName(all, of.parent_id)} />
      <Pair label={t('mobile.hr2.w.cost_centre')} value={of.cost_centre || '—'} />
      <Pair label={t('mobile.hr2.w.employees')} value={of.employee_count} />
    </OpeningCard>
  );
}

/** A hidden band shows as such; one that nobody has set is none. */
export const bandText = ({ salary_min, salary_max }: Pick<Position, 'salary_min' | 'salary_max'>, seesPay: boolean) =>
  seesPay && salary_min === null && salary_max === null ? '—' : `${mask(salary_min)} – ${mask(salary_max)}`;

type PositionProps = CardProps<Position> & Kept & { departments: readonly Department[]; seesPay: boolean };

function PositionCard({ of, departments, edits, seesPay, reload }: PositionProps) {
  const { t } = useTranslation();
  const open = useOpen('position', of.id, edits);
  return (
    <OpeningCard
      title={of.title}
      right={of.code}
      dim={!of.active}
      onPress={open}
      foot={edits && <Delete row={of} remove={deletePosition} reload={reload} />}
    >
      <Pair label={t('mobile.hr2.w.department')} value={departmentName(departments, of.department_id)} />
      <Pair label={t('mobile.hr2.w.salary_band')} value={bandText(of, seesPay)} />
      <Pair
        label={t('mobile.hr2.w.occupied')}
        value={of.headcount ? `${of.occupied} / ${of.headcount}` : String(of.occupied)}
      />
    </OpeningCard>
  );
}

function ComponentCard({ of, edits }: CardProps<SalaryComponent>) {
  const { t } = useTranslation();
  const open = useOpen('component', of.id, edits);
  const treatment = joined(
    of.exempt_income_tax && t('mobile.hr2.w.exempt_tax'),
    of.exempt_contributions && t('mobile.hr2.w.exempt_contrib'),
    !of.alimony_eligible && t('mobile.hr2.w.not_alimony_base'),
  );
  return (
    <OpeningCard
      title={of.name}
      right={<Pill label={codeText('mobile.hr2.w.kinds.', of.kind)} tone={of.kind === 'EARNING' ? 'green' : 'red'} />}
      dim={!of.active}
      onPress={open}
    >
      <Text style={kit.text}>{joined(of.code, codeText('mobile.hr2.w.methods.', of.method))}</Text>
      <Text style={kit.muted}>{treatment || t('mobile.hr2.w.fully_taxable')}</Text>
    </OpeningCard>
  );
}

type DeleteProps = Kept & { row: { id: string }; remove: (id: string) => Promise<unknown> };

function Delete({ row, remove, reload }: DeleteProps) {
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row });
  const press = async () => {
    const yes = t('mobile.hr2.x.delete');
    if (await ask({ title: yes, message: t('mobile.hr2.w.confirm_delete'), yes, danger: true }))
      await act('delete', () => remove(row.id));
  };
  return (
    <Button size="s" look="soft" tone="red" label={t('mobile.hr2.x.delete')} busy={busy !== null} onPress={press} />
  );
}
