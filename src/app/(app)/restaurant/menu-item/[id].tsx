import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ask } from '@/ui/dialog';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { decimal, joined, NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { fromList } from '@/ui/listRecordForm';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { fonts, TINT } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { dishBody, dishFault, dishForm, foodCostOf, isDear, NEW_DISH } from '@/workspaces/restaurant/dish/rules';
import { restErr } from '@/workspaces/restaurant/errors';
import {
  CHANNELS,
  COURSES,
  deleteMenuItem,
  fetchMenuCategories,
  fetchMenuItems,
  fetchModifierGroups,
  saveMenuItem,
} from '@/workspaces/restaurant/menu';
import { inOrder } from '@/workspaces/restaurant/menuFinder';
import { groupTerms } from '@/workspaces/restaurant/modifier/rules';
import { fetchRecipes } from '@/workspaces/restaurant/recipes';

const CHOICE = { focus: false, errorText: restErr };

export default function DishScreen() {
  const { id = '' } = useParams();
  return <Dish key={id} id={id === 'new' ? null : id} />;
}

/** A dish of the menu; without `id` a new one. */
function Dish({ id }: { id: string | null }) {
  const { t } = useTranslation();
  const close = useClose('/restaurant/menu-items');
  const load = (id: string) => fromList(fetchMenuItems(), id, t('mobile.rest2.errors.item_not_found'));
  const record = useForm(id ? () => load(id) : null, dishForm, NEW_DISH, { errorText: restErr });
  const { data, form, set } = record;
  const categories = useFresh(fetchMenuCategories, CHOICE);
  const groups = useFresh(fetchModifierGroups, CHOICE);
  const recipes = useFresh(fetchRecipes, CHOICE);
  useHeader({ title: id ? form.name || t('mobile.rest2.mi.edit') : t('mobile.rest2.mi.new') });

  const save = () => {
    const fault = dishFault(form);
    if (fault) return record.refuse(t(fault));
    return record.act('save', (now) => saveMenuItem(id, dishBody(form, now)), close);
  };
  const remove = async (id: string) => {
    const message = t('mobile.rest2.mi.delete_confirm', { name: form.name });
    if (await ask({ title: t('mobile.rest2.mi.delete'), message, yes: t('mobile.rest2.delete'), danger: true }))
      await record.act('delete', () => deleteMenuItem({ id }), close);
  };

  const text = (field: 'code' | 'name' | 'kitchen_station' | 'allergens', maxLength: number) => ({
    maxLength,
    value: form[field],
    onChangeText: (typed: string) => set({ [field]: typed }),
  });
  const options = (rows: readonly { id: string; name: string }[] | null, own: string | null, ownName = '…') => [
    { id: null, label: NONE },
    ...withOwn(
      (rows ?? []).map(({ id, name }) => ({ id, label: name })),
      own,
      rows ? NONE : ownName,
    ),
  ];
  const recipe = recipes.data?.find((one) => one.id === form.recipe_id);
  const chosen = form.modifier_group_ids;
  return (
    <FormScreen
      record={record}
      saveLabel={t('mobile.rest2.save')}
      onSave={save}
      onDelete={id ? () => remove(id) : undefined}
      deleteLabel={t('mobile.rest2.mi.delete')}
    >
      <FormSection icon="food-outline" title={t('mobile.rest2.mi.main')}>
        <Field required label={t('mobile.rest2.mi.code')} autoCapitalize="characters" {...text('code', 30)} />
        <Field required label={t('mobile.rest2.mi.name')} {...text('name', 200)} />
        <ListField
          captioned
          list={categories}
          title={t('mobile.rest2.mi.category')}
          options={options(
            categories.data && inOrder(categories.data),
            form.category_id,
            data?.category_name ?? undefined,
          )}
          selectedId={form.category_id}
          onSelect={(category_id) => set({ category_id })}
        />
        <MoneyField
          minus // which is refused: without its sign it would be another price
          keyboardType="decimal-pad"
          label={t('mobile.rest2.mi.price')}
          value={form.price}
          onChange={(price) => set({ price })}
        />
        <DecimalField
          label={t('mobile.rest2.mi.vat')}
          value={form.vat_rate}
          onChange={(vat_rate) => set({ vat_rate })}
        />
      </FormSection>
      <FormSection icon="chef-hat" title={t('mobile.rest2.mi.kitchen')}>
        <Field
          label={t('mobile.rest2.mi.station')}
          placeholder={t('mobile.rest2.mi.station_ph')}
          {...text('kitchen_station', 60)}
        />
        <ChoiceChips
          label={t('mobile.rest2.mi.course')}
          options={COURSES}
          selected={COURSES.find((course) => course === form.course)}
          onSelect={(course) => set({ course: course === form.course ? '' : course })}
          labelOf={(course) => t(`mobile.rest2.mi.course_v.${course}`)}
        />
        <DecimalField
          minus
          keyboardType="number-pad"
          label={t('mobile.rest2.mi.prep')}
          value={form.prep}
          onChange={(prep) => set({ prep })}
        />
        <Field
          label={t('mobile.rest2.mi.allergens')}
          placeholder={t('mobile.rest2.mi.allergens_ph')}
          {...text('allergens', 300)}
        />
        <ListField
          captioned
          icon="book-open-variant"
          list={recipes}
          title={t('mobile.rest2.mi.recipe')}
          options={options(recipes.data, form.recipe_id)}
          selectedId={form.recipe_id}
          onSelect={(recipe_id) => set({ recipe_id })}
        />
        {recipe && (
          <FoodCost
            cost={numberOf(recipe.cost_per_yield)}
            share={foodCostOf(form, numberOf(recipe.cost_per_yield), data?.price_tax_inclusive ?? true)}
          />
        )}
      </FormSection>
      <FormSection icon="storefront-outline" title={t('mobile.rest2.mi.channels')}>
        {CHANNELS.map((channel) => (
          <ToggleRow
            key={channel}
            title={t(`mobile.rest2.mi.ch.${channel}`)}
            value={form[channel]}
            onChange={(on) => set({ [channel]: on })}
          />
        ))}
      </FormSection>
      {(groups.data ? groups.data.length > 0 : groups.error) && (
        <FormSection icon="tune-variant" title={t('mobile.rest2.mi.modifiers')}>
          {!groups.data && <PageState inline error={groups.error} onRetry={() => groups.reload()} />}
          {groups.data?.map((group) => (
            <ToggleRow
              key={group.id}
              title={group.name}
              subtitle={joined(...groupTerms(group))}
              value={chosen.includes(group.id)}
              onChange={(on) =>
                set({ modifier_group_ids: on ? [...chosen, group.id] : chosen.filter((one) => one !== group.id) })
              }
            />
          ))}
        </FormSection>
      )}
    </FormScreen>
  );
}

/** What the recipe costs, and its share of the price. */
function FoodCost({ cost, share }: { cost: number; share: number | null }) {
  const { t } = useTranslation();
  if (share === null) return null;
  const color = TINT[isDear(share) ? 'red' : 'green'].fg;
  return (
    <Text style={kit.muted}>
      {`${t('mobile.rest2.mi.recipe_cost')}: ${decimal(cost, 4)} ₼ · ${t('mobile.rest2.me.food_cost')}: `}
      <Text style={{ ...fonts.bodyBold, color }}>{share.toFixed(1)}%</Text>
    </Text>
  );
}
