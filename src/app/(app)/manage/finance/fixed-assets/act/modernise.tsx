import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field, ToggleRow } from '@/ui/form';
import { DigitField, MoneyField } from '@/ui/numberField';
import { aboveZero, amountOf, isBadMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { ActDate, ActForm, actScreen, useAct } from '@/workspaces/assets/act/act';
import { modernised } from '@/workspaces/assets/act/rules';
import { moderniseFaAsset } from '@/workspaces/assets/acts';
import type { FixedAsset } from '@/workspaces/assets/assets';
import { FaField } from '@/workspaces/assets/kit';
import { amt } from '@/workspaces/assets/texts';

const START = { date: '', amount: '', offset: '', longer: false, months: '12', note: '' };

/** Puts more money into an asset, which is then worth more and may last longer. */
function Modernise({ id }: { id: string }) {
  const { t } = useTranslation();
  const act = useAct(id, START);
  const { form, set, data: asset } = act;
  const months = form.longer ? Number(form.months) : 0;

  const save = () => {
    if (isBadMoney(form.amount)) return act.refuse(t('mobile.crm2.bad_number'));
    const body = {
      modernisation_date: act.dayNow(),
      amount: aboveZero(form.amount),
      offset_account_id: form.offset || null,
      extend_months: months,
      note: form.note.trim() || null,
    };
    return act.send(() => moderniseFaAsset(id, body));
  };
  return (
    <ActForm
      act={act}
      icon="wrench-outline"
      hint={t('mobile.fa3.modernise_hint')}
      label={t('mobile.fa3.modernise_confirm')}
      onSave={save}
      ready={!!aboveZero(form.amount)}
      below={asset && <Outcome asset={asset} added={amountOf(form.amount)} months={months} />}
    >
      <ActDate act={act} />
      <MoneyField
        required
        label={t('mobile.fa3.added_cost')}
        placeholder="0,00"
        value={form.amount}
        onChange={(amount) => set({ amount })}
      />
      <FaField
        from="accounts"
        title={t('mobile.fa3.offset_account')}
        none={t('mobile.fa3.offset_cip')}
        value={form.offset}
        onChange={(offset) => set({ offset })}
      />
      <ToggleRow
        title={t('mobile.fa3.extend_life')}
        subtitle={t('mobile.fa3.life_choice')}
        value={form.longer}
        onChange={(longer) => set({ longer })}
      />
      {form.longer && (
        <DigitField
          label={t('mobile.fa3.extend_months')}
          value={form.months}
          onChange={(typed) => set({ months: typed })}
        />
      )}
      <Field multiline label={t('mobile.fa3.note')} value={form.note} onChangeText={(note) => set({ note })} />
    </ActForm>
  );
}

function Outcome({ asset, added, months }: { asset: FixedAsset; added: number; months: number }) {
  const { t } = useTranslation();
  const { cost, nbv, left, monthly } = modernised(asset, added, months);
  return (
    <Panel title={t('mobile.fa3.result')}>
      <Pair label={t('mobile.fa3.cost')} value={`${amt(asset.cost)} → ${amt(cost)}`} />
      <Pair label={t('mobile.fa3.nbv_today')} value={amt(nbv)} />
      <Pair label={t('mobile.fa3.months_left')} value={left} />
      <Pair bold="both" label={t('mobile.fa3.monthly')} value={`${amt(asset.monthly)} → ${amt(monthly)}`} />
      <Text style={kit.muted}>
        {t(asset.status === 'not_in_use' ? 'mobile.fa3.modernise_cip_hint' : 'mobile.fa3.modernise_posting')}
      </Text>
    </Panel>
  );
}

export default actScreen(Modernise);
