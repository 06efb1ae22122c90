import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { Across, Field } from '@/ui/form';
import { DigitField, QtyField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import type { Decision } from '../qualityChecks';
import type { CheckForm } from './checkForm';

type Props = {
  form: CheckForm;
  set: (change: Partial<CheckForm>) => void;
  busy: string | null;
  onDecide: (result: Decision) => Promise<unknown>;
  onKeep: () => Promise<unknown>;
};

/** How much was checked, and the decision. */
export function DecisionFields({ form, set, busy, onDecide, onKeep }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <Panel gap={12}>
        <Across>
          <QtyField label={t('mobile.mfg2.qual.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
          <DigitField
            label={t('mobile.mfg2.qual.photo_count')}
            selectTextOnFocus
            most={4}
            value={form.photo_count}
            onChange={(photo_count) => set({ photo_count })}
          />
        </Across>
        <Field multiline label={t('mobile.mfg2.qual.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </Panel>
      <Panel title={t('mobile.mfg2.qual.decision_title')} gap={12}>
        <QtyField
          label={t('mobile.mfg2.qual.rejected_qty')}
          value={form.rejected_qty}
          onChange={(rejected_qty) => set({ rejected_qty })}
        />
        <Field
          label={t('mobile.mfg2.qual.ncr_title_opt')}
          placeholder={t('mobile.mfg2.qual.ncr_title_ph')}
          value={form.ncr_title}
          onChangeText={(ncr_title) => set({ ncr_title })}
        />
        <Button
          tone="green"
          icon="check"
          label={t('mobile.mfg2.qual.btn_pass')}
          busy={busy === 'pass'}
          onPress={() => onDecide('pass')}
        />
        <Button
          look="soft"
          tone="orange"
          label={t('mobile.mfg2.qual.btn_quarantine')}
          busy={busy === 'quarantine'}
          onPress={() => onDecide('quarantine')}
        />
        <Button
          look="soft"
          tone="red"
          icon="close"
          label={t('mobile.mfg2.qual.btn_fail')}
          busy={busy === 'fail'}
          onPress={() => onDecide('fail')}
        />
        <Button
          look="soft"
          tone="grey"
          label={t('mobile.mfg2.qual.save_draft')}
          busy={busy === 'draft'}
          onPress={onKeep}
        />
      </Panel>
    </>
  );
}
