import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field } from '@/ui/form';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { ActDate, ActForm, actScreen, useAct } from '@/workspaces/assets/act/act';
import { divided } from '@/workspaces/assets/act/rules';
import { splitFaAsset } from '@/workspaces/assets/acts';
import { amt, cardPath } from '@/workspaces/assets/texts';

const START = { date: '', quantity: '1', name: '', note: '' };

/** Gives some of the units on a card a card of their own. */
function Split({ id }: { id: string }) {
  const { t } = useTranslation();
  const act = useAct(id, START);
  const { form, set, data: asset } = act;
  const [all, taken] = [asset?.quantity ?? 0, Number(form.quantity)];

  const save = () => {
    const body = {
      split_date: act.dayNow(),
      quantity: taken,
      name: form.name.trim() || null,
      note: form.note.trim() || null,
    };
    return act.send(
      () => splitFaAsset(id, body),
      (made) => (made ? cardPath(made) : null),
    );
  };
  const parts = (of: 'cost' | 'accumulated') => {
    const { stays, goes } = divided(asset?.[of] ?? 0, all, taken);
    return `${amt(stays)} + ${amt(goes)}`;
  };
  return (
    <ActForm
      act={act}
      icon="call-split"
      hint={t('mobile.fa3.split.hint')}
      label={t('mobile.fa3.split.confirm')}
      onSave={save}
      ready={taken >= 1 && taken < all}
      below={
        <Panel>
          <Pair label={t('mobile.fa3.quantity')} value={`${all} → ${all - taken} + ${taken}`} />
          <Pair label={t('mobile.fa3.cost')} value={parts('cost')} />
          <Pair label={t('mobile.fa3.accumulated')} value={parts('accumulated')} />
          <Text style={kit.muted}>{t('mobile.fa3.split.no_posting')}</Text>
        </Panel>
      }
    >
      <ActDate act={act} />
      <SelectField
        captioned
        required
        title={t('mobile.fa3.split.qty')}
        options={Array.from({ length: Math.max(all - 1, 0) }, (_, i) => ({ id: String(i + 1), label: String(i + 1) }))}
        selectedId={form.quantity}
        onSelect={(quantity) => quantity && set({ quantity })}
        placeholder="—"
      />
      <Field
        label={t('mobile.fa3.split.name')}
        placeholder={asset?.name}
        value={form.name}
        onChangeText={(name) => set({ name })}
      />
      <Field multiline label={t('mobile.fa3.note')} value={form.note} onChangeText={(note) => set({ note })} />
    </ActForm>
  );
}

export default actScreen(Split);
