import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import type { NextStep } from '../activities';
import { errCode } from '../errors';
import { ACT_KINDS, type ActivityKind } from '../records';
import { tomorrowAt10 } from '../times';
import { DueField } from './dueField';

/** What comes next, while it is being entered. */
export type NextForm = { kind: ActivityKind; subject: string; due: string };
export const emptyNext = (kind: ActivityKind = 'call'): NextForm => ({ kind, subject: '', due: tomorrowAt10() });
const kindText = (kind: ActivityKind) => codeText('crm.kind.', kind);
export const nextBody = ({ kind, subject, due }: NextForm): NextStep => ({
  kind,
  subject: subject.trim() || kindText(kind),
  due_at: due,
});

/** For a send: when it is refused because something must come next, `open` shows the fields for it. */
export const openNext =
  (open: () => void) =>
  (e: unknown): never => {
    if (errCode(e) === 'next_step_required') open();
    throw e;
  };

const KINDS = ACT_KINDS.filter((kind) => kind !== 'note');
type FieldsProps = { value: NextForm; onChange: (value: NextForm) => void };

export function NextStepFields({ value, onChange }: FieldsProps) {
  const { t } = useTranslation();
  const set = (change: Partial<NextForm>) => onChange({ ...value, ...change });
  return (
    <>
      <ChoiceChips
        label={t('mobile.crm.kind')}
        options={KINDS}
        selected={value.kind}
        onSelect={(kind) => set({ kind })}
        labelOf={kindText}
      />
      <Field
        label={t('crm.subject')}
        value={value.subject}
        onChangeText={(subject) => set({ subject })}
        placeholder={kindText(value.kind)}
        maxLength={200}
      />
      <DueField label={t('crm.due')} value={value.due} onChange={(due) => set({ due })} />
    </>
  );
}

type SectionProps = FieldsProps & {
  /** Something must come next. */
  required?: boolean;
  /** Why one is worth planning. */
  hint?: string;
  /** The switch that decides whether there is one: to plan it, or to skip it. Without it the fields always show. */
  by?: 'plan' | 'skip';
  on: boolean;
  onSwitch: (on: boolean) => void;
};

/** Asks for the next step after something is done. `on`: there is one. */
export function NextStepSection({ required, hint, by, on, onSwitch, ...fields }: SectionProps) {
  const { t } = useTranslation();
  return (
    <FormSection
      icon="calendar-arrow-right"
      title={t('crm.next_step')}
      subtitle={required ? t('crm.next_required') : hint}
    >
      {by === 'plan' && <ToggleRow title={t('crm.plan_next')} value={on} onChange={onSwitch} />}
      {by === 'skip' && <ToggleRow title={t('crm.skip_next')} value={!on} onChange={(skip) => onSwitch(!skip)} />}
      {(on || !by) && <NextStepFields {...fields} />}
    </FormSection>
  );
}
