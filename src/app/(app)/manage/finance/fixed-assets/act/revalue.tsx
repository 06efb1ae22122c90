import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { ChoiceChips, Field } from '@/ui/form';
import { DigitField, MoneyField } from '@/ui/numberField';
import { dotted, isBadMoney, numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { colors, TINT } from '@/ui/theme';
import { useParams } from '@/ui/useParams';
import { ActDate, ActForm, actScreen, PreviewPanel, useAct, usePreview } from '@/workspaces/assets/act/act';
import { previewFaRevalue, type RevalueKind, type RevaluePreview, revalueFaAsset } from '@/workspaces/assets/acts';
import { amt, eventText } from '@/workspaces/assets/texts';

const KINDS: readonly RevalueKind[] = ['revaluation', 'impairment'];
const START = { kind: null as RevalueKind | null, date: '', value: '', months: '', reason: '' };

/** Gives an asset the value that it has on the market, or that is left of it. */
function Revalue({ id }: { id: string }) {
  const { t } = useTranslation();
  const first = useParams().kind === 'impairment' ? 'impairment' : 'revaluation';
  const act = useAct(id, START);
  const { form, set, data: asset, day } = act;
  const kind = form.kind ?? first;
  const value = dotted(form.value);
  const preview = usePreview(
    asset && value && !isBadMoney(form.value) ? () => previewFaRevalue(id, kind, day, value) : null,
    [kind, day, value, asset?.cost, asset?.nbv],
  );

  const save = () => {
    const body = {
      kind,
      revaluation_date: act.dayNow(),
      new_value: value,
      remaining_months: form.months ? Number(form.months) : null,
      note: form.reason.trim(),
    };
    return act.send(() => revalueFaAsset(id, body));
  };
  return (
    <ActForm
      act={act}
      icon="trending-up"
      hint={t('mobile.fa3.reval.hint')}
      label={t('mobile.fa3.reval.confirm')}
      onSave={save}
      ready={preview.data !== null && !!form.reason.trim()}
      below={
        <PreviewPanel title={t('mobile.fa3.posting')} preview={preview}>
          {(found) => <NewValue found={found} />}
        </PreviewPanel>
      }
    >
      <ChoiceChips
        label={t('mobile.fa3.reval.kind')}
        options={KINDS}
        selected={kind}
        onSelect={(chosen) => set({ kind: chosen })}
        labelOf={eventText}
      />
      <ActDate act={act} />
      <MoneyField
        required
        label={t(kind === 'impairment' ? 'mobile.fa3.reval.recoverable' : 'mobile.fa3.reval.fair_value')}
        placeholder="0,00"
        value={form.value}
        onChange={(typed) => set({ value: typed })}
      />
      <DigitField
        label={t('mobile.fa3.reval.remaining')}
        placeholder={t('mobile.fa3.reval.keep_life')}
        value={form.months}
        onChange={(months) => set({ months })}
      />
      <Field
        multiline
        required
        label={t('mobile.fa3.reason_label')}
        value={form.reason}
        onChangeText={(reason) => set({ reason })}
      />
    </ActForm>
  );
}

function NewValue({ found }: { found: RevaluePreview }) {
  const { t } = useTranslation();
  const part = (label: string, amount: Amount, color?: string) =>
    numberOf(amount) > 0 && <Pair label={label} value={amt(amount)} color={color} />;
  return (
    <>
      <Pair label={t('mobile.fa3.cost')} value={amt(found.cost)} />
      <Pair label={t('mobile.fa3.accumulated')} value={amt(found.accumulated)} />
      <Pair bold="both" label={t('mobile.fa3.nbv_today')} value={amt(found.nbv)} />
      <Pair
        bold="both"
        label={t('mobile.fa3.reval.delta')}
        value={amt(found.delta)}
        color={numberOf(found.delta) < 0 ? colors.danger : TINT.green.fg}
      />
      {part(t('mobile.fa3.reval.to_reserve'), found.to_reserve)}
      {part(t('mobile.fa3.reval.to_income'), found.to_income)}
      {part(t('mobile.fa3.reval.from_reserve'), found.from_reserve)}
      {part(t('mobile.fa3.reval.to_loss'), found.to_loss, colors.danger)}
      <Pair label={t('mobile.fa3.reval.new_cost')} value={amt(found.new_cost)} />
    </>
  );
}

export default actScreen(Revalue);
