import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { joined, money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { sharedAnswer, useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { restErr } from '@/workspaces/restaurant/errors';
import {
  fetchMenuCategories,
  fetchMenuItems,
  fetchModifierGroups,
  type MenuItem,
  type Modifier,
} from '@/workspaces/restaurant/menu';
import { shownCategories } from '@/workspaces/restaurant/menuFinder';
import { DishGrid } from '@/workspaces/restaurant/order/dishGrid';
import { ModifierSheet } from '@/workspaces/restaurant/order/modifierSheet';
import { addLine, fetchOrder, useOrderSeen } from '@/workspaces/restaurant/orders';
import { Told } from '@/workspaces/restaurant/restaurantPage';

async function loadMenu() {
  const [categories, items, groups] = await Promise.all([
    fetchMenuCategories(),
    fetchMenuItems(),
    fetchModifierGroups(),
  ]);
  return { categories: shownCategories(categories), items: items.filter(({ active }) => active), groups };
}
/** Opened two hundred times an evening: the last menu shows at once, and is renewed each time. */
const menu = sharedAnswer(loadMenu, { renews: true, personal: true });

export default function AddItems() {
  const { order } = useParams<{ order: string }>();
  const { data, error, reload } = useShared(menu, { errorText: restErr });
  if (!data) return <PageState error={error} onRetry={async () => reload()} />;
  return <Menu key={order} id={order} {...data} />;
}

const TO_READ = 1000; // why a dish wasn't added

/** The menu for one order: a tap adds a portion. */
function Menu({ id, categories, items, groups }: { id: string } & Awaited<ReturnType<typeof loadMenu>>) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/restaurant/pos/[id]', params: { id } });
  const order = useFresh(() => fetchOrder(id), { question: id, errorText: restErr });
  const adding = useAction(restErr);
  useStay(adding.busy !== null);
  const [added, setAdded] = useState<string | null>(null);
  const [asked, ask] = useState<MenuItem | null>(null);
  const tapped = useRef(0);

  const add = async ({ id: menu_item_id, name }: MenuItem, chosen: readonly Modifier[]) => {
    tapped.current = Date.now();
    const done = await adding.run('add', async () => {
      ask(null);
      const modifiers = chosen.map((one) => ({ id: one.id, name: one.name }));
      const answer = await addLine({ order_id: id, menu_item_id, name, modifiers });
      setAdded(name);
      if ('lines' in answer) order.setData(answer, id);
      else await order.reload(); // its own answer was lost
    });
    if (!done) {
      setAdded(null); // the next try is not there yet
      order.reload();
    }
  };
  const pick = (dish: MenuItem) => (dish.modifier_group_ids.length > 0 ? ask(dish) : add(dish, []));

  const { data } = order;
  useEffect(() => useOrderSeen.setState({ order: data }), [data]);
  const [leaving, setLeaving] = useState(false);
  useEffect(() => {
    if (!leaving || adding.busy !== null) return;
    setLeaving(false);
    tapped.current = 0;
    if (!adding.error) close(); // otherwise the dish that was tapped last isn't on the order
  });
  const back = () => {
    if (adding.busy !== null) setLeaving(true);
    // Without a network a dish fails at once, while the finger is on its way here.
    else if (!adding.error || Date.now() - tapped.current > TO_READ) close();
  };
  const lines = data?.lines.filter(({ status }) => status !== 'voided');
  return (
    <View style={kit.page}>
      <View style={kit.fill}>
        <DishGrid dishes={items} categories={categories} onPick={pick} busy={adding.busy !== null} />
      </View>
      {/* Below the dishes, which must not move under the finger. */}
      <Told
        wrong={adding.error}
        onWrongRead={() => adding.setError(null)}
        notice={added && t('mobile.rest2.pos.added', { name: added })}
        onNoticeRead={() => setAdded(null)}
      />
      <FooterButton
        leads
        label={joined(t('mobile.rest2.pos.back_to_order'), lines && String(lines.length), data && money(data.total))}
        busy={leaving}
        onPress={back}
      />
      <ModifierSheet dish={asked} groups={groups} onAdd={add} onClose={() => ask(null)} />
    </View>
  );
}
