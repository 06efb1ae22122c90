import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Across, Field, FormSection, ToggleRow } from '@/ui/form';
import { decimal, money } from '@/ui/format';
import { FormScreen, Locked } from '@/ui/formScreen';
import { QtyField } from '@/ui/numberField';
import { roundMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { useProducts } from '@/workspaces/manufacturing/lists';
import { ProductChoice } from '@/workspaces/manufacturing/productField';
import { restErr } from '@/workspaces/restaurant/errors';
import { Ingredient } from '@/workspaces/restaurant/recipe/ingredient';
import {
  type IngredientForm,
  ingredientAsSent,
  NEW_RECIPE,
  newIngredient,
  recipeBody,
  recipeCost,
  recipeFault,
  recipeForm,
} from '@/workspaces/restaurant/recipe/rules';
import { deleteRecipe, fetchRecipe, saveRecipe } from '@/workspaces/restaurant/recipes';

export default function RecipeScreen() {
  const { id = '' } = useParams();
  return (
    <ProductChoice codes>
      <RecipeEditor key={id} id={id === 'new' ? null : id} />
    </ProductChoice>
  );
}

/** What a dish, or what goes into others, is made of; without `id` a new recipe. */
function RecipeEditor({ id }: { id: string | null }) {
  const { t } = useTranslation();
  const close = useClose('/restaurant/recipes');
  const readOnly = !useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.menu.manage'));
  const record = useForm(id ? () => fetchRecipe(id) : null, recipeForm, NEW_RECIPE, {
    errorText: restErr,
    rows: { lines: ingredientAsSent },
  });
  const { form, set } = record;
  const products = useProducts().data?.byId;
  const [blank] = useState(newIngredient);
  const shown = (lines: IngredientForm[]) => (lines.length > 0 ? lines : [blank]); // there is always one to fill in
  const lines = shown(form.lines);
  useHeader({ title: id ? form.name || t('mobile.rest2.rec.edit') : t('mobile.rest2.rec.new') });

  const save = () => {
    const fault = recipeFault(form);
    if (fault) return record.refuse(t(fault));
    return record.act('save', (now) => saveRecipe(id, recipeBody(form, now)), close);
  };
  const remove = async (id: string) => {
    const message = t('mobile.rest2.rec.delete_confirm', { name: form.name });
    if (await ask({ title: t('mobile.rest2.rec.delete'), message, yes: t('mobile.rest2.delete'), danger: true }))
      await record.act('delete', () => deleteRecipe({ id }), close);
  };
  const change = (work: (all: IngredientForm[]) => IngredientForm[]) =>
    set((now) => ({ lines: work(shown(now.lines)) }));
  const cost = recipeCost(form, products);
  return (
    <FormScreen
      record={record}
      readOnly={readOnly}
      saveLabel={t('mobile.rest2.save')}
      onSave={save}
      onDelete={id ? () => remove(id) : undefined}
      deleteLabel={t('mobile.rest2.rec.delete')}
    >
      <Locked on={readOnly}>
        <FormSection icon="book-open-variant" title={t('mobile.rest2.rec.main_section')}>
          <Field
            required
            label={t('mobile.rest2.rec.code')}
            autoCapitalize="characters"
            value={form.code}
            onChangeText={(code) => set({ code })}
          />
          <Field required label={t('mobile.rest2.rec.name')} value={form.name} onChangeText={(name) => set({ name })} />
          <ToggleRow
            title={t('mobile.rest2.rec.sub')}
            subtitle={t('mobile.rest2.rec.sub_help')}
            value={form.is_sub_recipe}
            onChange={(is_sub_recipe) => set({ is_sub_recipe })}
          />
          <Across>
            <QtyField
              label={t('mobile.rest2.rec.yield')}
              value={form.yield_qty}
              onChange={(yield_qty) => set({ yield_qty })}
            />
            <Field
              label={t('mobile.rest2.bo.uom')}
              autoCapitalize="none"
              autoCorrect={false}
              value={form.yield_uom}
              onChangeText={(yield_uom) => set({ yield_uom })}
            />
          </Across>
        </FormSection>
        <FormSection icon="food-apple-outline" title={t('mobile.rest2.rec.ingredients')}>
          {lines.map((line, i) => (
            <Ingredient
              key={line.key}
              line={line}
              first={i === 0}
              set={(fields) => change((all) => all.map((one) => (one.key === line.key ? { ...one, ...fields } : one)))}
              onRemove={
                readOnly || lines.length === 1
                  ? undefined
                  : () => change((all) => all.filter(({ key }) => key !== line.key))
              }
            />
          ))}
          {!readOnly && (
            <Button
              look="soft"
              icon="plus"
              label={t('mobile.rest2.bo.add_line')}
              onPress={() => change((all) => [...all, newIngredient()])}
            />
          )}
        </FormSection>
      </Locked>
      <FormSection>
        <Pair bold="value" label={t('mobile.rest2.rec.total_cost')} value={money(roundMoney(cost.total))} />
        <Pair
          bold="value"
          color={colors.primary}
          label={t('mobile.rest2.rec.cost_per')}
          value={`${decimal(cost.each, 4)} ₼`}
        />
        <Text style={kit.muted}>{t('mobile.rest2.rec.approx')}</Text>
      </FormSection>
    </FormScreen>
  );
}
