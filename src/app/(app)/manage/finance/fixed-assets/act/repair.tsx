import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips, Field } from '@/ui/form';
import { joined } from '@/ui/format';
import { type Chosen, SearchField } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { aboveZero, isBadMoney, sendDec } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { ActDate, ActForm, actScreen, useAct } from '@/workspaces/assets/act/act';
import { addFaRepair, fetchFaWorkOrders } from '@/workspaces/assets/acts';
import { amt } from '@/workspaces/assets/texts';

const SOURCES = ['work_order', 'manual'] as const;
type Order = Chosen & { sub: string; cost: string };
const START = {
  source: 'work_order' as (typeof SOURCES)[number],
  order: null as Order | null,
  date: '',
  amount: '',
  note: '',
};

const findOrders = async (text: string): Promise<Order[]> =>
  (await fetchFaWorkOrders(text)).map(({ id, wo_no, description, total_cost }) => {
    const cost = amt(total_cost);
    return { id, name: wo_no, sub: joined(description, cost), cost };
  });

/** Writes down what a repair has cost; the books have it from its own document. */
function Repair({ id }: { id: string }) {
  const { t } = useTranslation();
  const act = useAct(id, START);
  const { form, set } = act;
  const { source, order, amount } = form;
  const isManual = source === 'manual';

  const save = () => {
    if (isBadMoney(amount)) return act.refuse(t('mobile.crm2.bad_number'));
    const description = form.note.trim() || null;
    if (isManual)
      return act.send(() => addFaRepair(id, { repair_date: act.dayNow(), amount: aboveZero(amount), description }));
    if (order)
      return act.send(() => addFaRepair(id, { work_order_id: order.id, amount: sendDec(amount), description }));
  };
  return (
    <ActForm
      act={act}
      icon="hammer-wrench"
      label={t('common.save')}
      onSave={save}
      ready={isManual ? !!aboveZero(amount) : !!order}
    >
      <ChoiceChips
        label={t('mobile.fa3.rep.source')}
        options={SOURCES}
        selected={source}
        onSelect={(chosen) => set({ source: chosen })}
        labelOf={(one) => t(one === 'manual' ? 'mobile.fa3.rep.manual' : 'mobile.fa3.rep.from_wo')}
      />
      {isManual ? (
        <ActDate act={act} />
      ) : (
        <SearchField
          required
          title={t('mobile.fa3.rep.work_order')}
          hint={t('mobile.fa3.rep.search_wo')}
          placeholder="WO-"
          value={order}
          onChange={(chosen) => set({ order: chosen })}
          search={findOrders}
        />
      )}
      <MoneyField
        required={isManual}
        label={t(isManual ? 'mobile.fa3.rep.amount' : 'mobile.fa3.rep.amount_override')}
        helper={!isManual && order ? t('mobile.fa3.rep.wo_cost', { v: order.cost }) : undefined}
        placeholder="0,00"
        value={amount}
        onChange={(typed) => set({ amount: typed })}
      />
      <Field multiline label={t('mobile.fa3.note')} value={form.note} onChangeText={(note) => set({ note })} />
      <Text style={kit.muted}>{t('mobile.fa3.rep.hint')}</Text>
    </ActForm>
  );
}

export default actScreen(Repair);
