import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateField } from '@/ui/dateField';
import { today } from '@/ui/days';
import { ChoiceChips, Field, FieldLabel, FormSection, GoodsSearchBox } from '@/ui/form';
import { joined, serverQty, uom } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { DigitField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useDebounced } from '@/ui/useDebounced';
import { useRecord } from '@/ui/useRecord';
import { faErr } from '@/workspaces/assets/errors';
import { faFromStock, fetchFaStockItems, type StockItem } from '@/workspaces/assets/intake';
import { canTake } from '@/workspaces/assets/intakeRules';
import { FaField } from '@/workspaces/assets/kit';
import { useFaLists } from '@/workspaces/assets/lists';
import { amt, cardPath, FA } from '@/workspaces/assets/texts';

const CARDS = ['card_per_unit', 'one_card'] as const;
const START = { qty: '1', category: '', date: '', cards: CARDS[0] as (typeof CARDS)[number], name: '' };
const keyOf = (item: StockItem) => `${item.product_id}|${item.location_id}`;
const stockOf = ({ on_hand, unit }: StockItem) => `${serverQty(on_hand)} ${uom(unit)}`;

/** Takes goods out of stock and makes fixed assets of them. */
export default function FromStock() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const now = useToday();
  const { data: lists } = useFaLists();
  const [place, setPlace] = useState('');
  const [text, setText] = useState('');
  const [chosen, setChosen] = useState('');
  const [form, setForm] = useState(START);
  const set = (change: Partial<typeof START>) => setForm({ ...form, ...change });

  const question = JSON.stringify([place, text.trim()]);
  const asks = useDebounced(question, 300) === question;
  const itemIn = (items: StockItem[] | null) => items?.find((one) => keyOf(one) === chosen);
  const stock = useRecord(asks ? () => fetchFaStockItems(text, place) : null, {
    question,
    errorText: faErr,
    terms: (items) => itemIn(items)?.avg_cost ?? null,
  });
  const item = itemIn(stock.data);

  const placeOf = ({ location_id }: StockItem) => lists?.locations.find(({ id }) => id === location_id)?.name;
  const choose = (key: string | null) => {
    const found = stock.data?.find((one) => keyOf(one) === key);
    if (!found) return;
    setChosen(keyOf(found));
    set({ name: found.name, category: found.fa_category_id ?? form.category });
  };
  const save = ({ product_id, location_id, name }: StockItem) =>
    stock.act(
      'save',
      () => {
        const body = {
          ...{ product_id, location_id, qty: Number(form.qty), category_id: form.category },
          ...{ date: form.date || today(), name: form.name.trim() || null, note: null },
          one_card_per_unit: form.cards === 'card_per_unit',
        };
        return faFromStock(body, name);
      },
      (made) =>
        leave(() =>
          router.replace(
            made.length === 1 ? cardPath(made[0]) : { pathname: `${FA}/register`, params: { status: 'not_in_use' } },
          ),
        ),
    );
  const isEnough = !!item && canTake(form.qty, item.on_hand);
  return (
    <FormScreen
      saveLabel={t('mobile.fa3.from_stock_confirm')}
      onSave={() => item && save(item)}
      record={{ ...stock, missing: false }}
      disabled={!isEnough || !form.category}
    >
      <FormSection
        icon="package-variant"
        title={t('mobile.fa3.from_stock_title')}
        subtitle={t('mobile.fa3.from_stock_hint')}
      >
        <FaField
          from="locations"
          title={t('mobile.fa3.location')}
          none={t('mobile.fa3.all')}
          value={place}
          onChange={(id) => {
            setPlace(id);
            setChosen('');
          }}
        />
        <FieldLabel>{t('mobile.fa3.search')}</FieldLabel>
        <GoodsSearchBox
          placeholder={t('mobile.fa3.product_ph')}
          value={text}
          onChangeText={setText}
          editable={!stock.sending}
        />
        <ListField
          required
          captioned
          list={stock}
          title={t('mobile.fa3.stock_item')}
          options={(stock.data ?? []).map((one) => ({
            id: keyOf(one),
            label: one.name,
            sub: joined(placeOf(one), stockOf(one)),
          }))}
          selectedId={item && chosen}
          onSelect={choose}
          placeholder="—"
        />
        <DigitField
          required
          label={t('mobile.fa3.qty')}
          value={form.qty}
          onChange={(qty) => set({ qty })}
          fault={item && !isEnough && Number(form.qty) > 0 ? t('mobile.fa3.err.fa_not_enough_stock') : null}
        />
        <FaField
          required
          from="categories"
          title={t('mobile.fa3.category')}
          value={form.category}
          onChange={(category) => set({ category })}
        />
        <DateField
          sheet
          required
          label={t('mobile.fa3.date')}
          value={form.date || now}
          onChange={(date) => set({ date })}
        />
        <ChoiceChips
          label={t('mobile.fa3.cards')}
          options={CARDS}
          selected={form.cards}
          onSelect={(cards) => set({ cards })}
          labelOf={(one) => t(`mobile.fa3.${one}`)}
        />
        <Field label={t('mobile.fa3.name')} value={form.name} onChangeText={(name) => set({ name })} />
      </FormSection>
      <Panel title={t('mobile.fa3.posting')}>
        {item && <Posting item={item} place={placeOf(item)} qty={Number(form.qty)} />}
        {!item && !stock.data && !stock.error && <PageState inline />}
        {!item && stock.data && <Text style={kit.muted}>{t('mobile.fa3.pick_item')}</Text>}
      </Panel>
    </FormScreen>
  );
}

function Posting({ item, place, qty }: { item: StockItem; place?: string; qty: number }) {
  const { t } = useTranslation();
  const amount = amt(numberOf(item.avg_cost) * qty);
  return (
    <>
      <Pair label={t('mobile.fa3.avg_cost')} value={item.avg_cost == null ? '·' : amt(item.avg_cost)} />
      <Pair label={t('mobile.fa3.on_hand')} sub={place} value={stockOf(item)} />
      <Pair bold="value" label={`${t('mobile.fin2.gl.dt')} 113`} value={amount} />
      <Pair bold="value" label={`${t('mobile.fin2.gl.kt')} 1040`} value={amount} />
      <Text style={kit.muted}>{t('mobile.fa3.from_stock_after')}</Text>
    </>
  );
}
