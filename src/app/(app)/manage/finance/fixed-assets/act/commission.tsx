import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field } from '@/ui/form';
import { DigitField, MoneyField } from '@/ui/numberField';
import { isBadMoney, numberOf, sendDec } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { ActDate, ActForm, actScreen, useAct } from '@/workspaces/assets/act/act';
import { firstMonthly } from '@/workspaces/assets/act/rules';
import { commissionFaAsset } from '@/workspaces/assets/acts';
import type { FixedAsset } from '@/workspaces/assets/assets';
import { FaField } from '@/workspaces/assets/kit';
import { amt } from '@/workspaces/assets/texts';

const START = { date: '', location: '', responsible: '', salvage: '', life: '', note: '' };
const toForm = (asset: FixedAsset) => ({
  location: asset.location_id ?? '',
  responsible: asset.responsible_employee_id ?? '',
  salvage: numberOf(asset.salvage).toFixed(2),
  life: String(asset.useful_life_months),
});

/** Puts an asset to use; from then on it is depreciated. */
function Commission({ id }: { id: string }) {
  const { t } = useTranslation();
  const act = useAct(id, START, { toForm });
  const { form, set, data: asset } = act;

  const save = () => {
    const { location, responsible, salvage, life, note } = form;
    if (isBadMoney(salvage)) return act.refuse(t('mobile.crm2.bad_number'));
    const body = {
      commissioning_date: act.dayNow(),
      location_id: location || null,
      responsible_employee_id: responsible || null,
      note: note.trim() || null,
      salvage: sendDec(salvage),
      useful_life_months: life ? Number(life) : null,
    };
    return act.send(() => commissionFaAsset(id, body));
  };
  return (
    <ActForm
      act={act}
      icon="play-circle-outline"
      hint={t('mobile.fa3.commission_hint')}
      label={t('mobile.fa3.commission_confirm')}
      onSave={save}
      below={
        <Panel title={t('mobile.fa3.posting')}>
          <Pair label={t('mobile.fa3.dt_cost')} value={amt(asset?.cost)} />
          <Pair label={t('mobile.fa3.kt_cip')} value={amt(asset?.cost)} />
          <Text style={kit.muted}>{t('mobile.fa3.start_rule_hint')}</Text>
        </Panel>
      }
    >
      <ActDate act={act} label={t('mobile.fa3.commissioning_date')} />
      <FaField
        from="locations"
        title={t('mobile.fa3.location')}
        none=""
        own={asset?.location}
        value={form.location}
        onChange={(location) => set({ location })}
      />
      <FaField
        from="employees"
        title={t('mobile.fa3.responsible')}
        none=""
        own={asset?.responsible}
        value={form.responsible}
        onChange={(responsible) => set({ responsible })}
      />
      <MoneyField
        label={t('mobile.fa3.salvage')}
        value={form.salvage}
        onChange={(salvage) => set({ salvage })}
        placeholder="0,00"
      />
      <DigitField label={t('mobile.fa3.life_months')} value={form.life} onChange={(life) => set({ life })} />
      <Pair
        bold="value"
        label={t('mobile.fa3.monthly')}
        value={amt(asset && firstMonthly(asset, form.salvage, form.life))}
      />
      <Field multiline label={t('mobile.fa3.note')} value={form.note} onChangeText={(note) => set({ note })} />
    </ActForm>
  );
}

export default actScreen(Commission);
