import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { decimal, joined, money, NONE, serverQty } from '@/ui/format';
import { FormScreen, Locked } from '@/ui/formScreen';
import { roundMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useClose, useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { unitText } from '@/workspaces/manufacturing/bom/units';
import { fetchBom } from '@/workspaces/manufacturing/boms';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { useProducts } from '@/workspaces/manufacturing/lists';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';
import {
  estimate,
  faultOf,
  moved,
  type OperationForm,
  operationAsSent,
  startOf,
  toBody,
  toForm,
  withNewOperation,
} from '@/workspaces/manufacturing/routing/form';
import { OperationFields } from '@/workspaces/manufacturing/routing/operation';
import { deleteRouting, fetchRouting, saveRouting } from '@/workspaces/manufacturing/routings';
import { fetchWorkCentersAll } from '@/workspaces/manufacturing/workCenters';

type Params = { id?: string; product_id?: string; bom_id?: string };

export default function RoutingScreen() {
  const params = useParams<Params>();
  return (
    <ProductChoice>
      <RoutingEditor key={JSON.stringify(params)} {...params} id={params.id === 'new' ? undefined : params.id} />
    </ProductChoice>
  );
}

/** By which operations a product is made, and what that takes. */
function RoutingEditor({ id, product_id = null, bom_id = null }: { [name in keyof Params]: Params[name] | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose('/manufacturing/routings');
  const canOpen = useMenuAllowed()('/manufacturing/routings'); // whoever writes recipes may not see all routings
  const readOnly = !useAuthStore(({ claims }) =>
    hasPerm(claims, 'manufacturing.plan', 'bom.update', ...(id ? [] : ['bom.create'])),
  );
  const start = startOf({ product_id, bom_id, name: t('mobile.mfg2.pln.routing.default_name') });
  const record = useForm(id ? () => fetchRouting(id) : null, toForm, start, {
    errorText: mfgErr,
    rows: { operations: operationAsSent },
  });
  const { data, form, set } = record;
  const centers = useFresh(() => fetchWorkCentersAll(), { focus: false, errorText: mfgErr });
  const bom = useFresh(!id && bom_id ? () => fetchBom(bom_id) : null, { focus: false });
  const product = useProducts().data?.byId.get(form.product_id ?? '');
  useHeader({ title: id ? (data?.name ?? '') : t('mobile.mfg2.pln.routing.new') });

  const save = () => {
    const fault = faultOf(form);
    if (fault) return record.refuse(t(fault));
    return record.act(
      'save',
      () => saveRouting(id, toBody(form)),
      (saved) =>
        id || !canOpen
          ? close()
          : leave(() => router.replace({ pathname: '/manufacturing/routings/[id]', params: { id: saved.id } })),
    );
  };
  const drop = async (id: string) => {
    const title = t('common.delete');
    if (await ask({ title, message: data?.name, yes: title, danger: true }))
      await record.act('delete', () => deleteRouting({ id }), close);
  };
  const change = (work: (all: readonly OperationForm[]) => readonly OperationForm[]) =>
    set(({ operations }) => ({ operations: work(operations) }));
  const qty = data?.costing_qty || bom.data?.output_qty || 1;
  const cost = estimate(form.operations, centers.data ?? [], qty);
  const saved = (amount: string | number) => t('mobile.mfg2.pln.routing.saved_value', { v: decimal(amount, 2) });
  return (
    <FormScreen
      record={record}
      readOnly={readOnly}
      saveLabel={id ? t('common.save') : t('mobile.mfg2.pln.routing.create')}
      onSave={save}
      onDelete={id ? () => drop(id) : undefined}
      deleteLabel={t('common.delete')}
    >
      <Locked on={readOnly}>
        <FormSection icon="transit-connection-variant" title={t('mobile.mfg2.pln.routing.name')}>
          {id || product_id ? (
            <Pair label={t('mobile.mfg2.po.product')} value={data?.product_name || product?.name_az || NONE} />
          ) : (
            <ProductField
              required
              title={t('mobile.mfg2.po.product')}
              value={form.product_id}
              onChange={(chosen) => set({ product_id: chosen, bom_id: null })}
            />
          )}
          <Field
            required
            label={t('mobile.mfg2.pln.routing.name')}
            value={form.name}
            onChangeText={(name) => set({ name })}
          />
          <Field
            label={t('mobile.mfg2.pln.routing.notes')}
            value={form.notes}
            onChangeText={(notes) => set({ notes })}
          />
          <ToggleRow
            title={t('mobile.mfg2.pln.routing.is_default')}
            value={form.is_default}
            onChange={(is_default) => set({ is_default })}
          />
          {id && (
            <ToggleRow
              title={t('mobile.mfg2.qual.active')}
              value={form.active}
              onChange={(active) => set({ active })}
            />
          )}
        </FormSection>
        <FormSection icon="format-list-numbered" title={t('mobile.mfg2.ord.ops.title')}>
          {form.operations.map((operation, i) => (
            <OperationFields
              key={operation.key}
              operation={operation}
              first={i === 0}
              readOnly={readOnly}
              centers={centers}
              set={(fields) =>
                change((all) => all.map((one) => (one.key === operation.key ? { ...one, ...fields } : one)))
              }
              onMove={(by) => change((all) => moved(all, operation.key, by))}
              onRemove={
                form.operations.length > 1
                  ? () => change((all) => all.filter(({ key }) => key !== operation.key))
                  : undefined
              }
            />
          ))}
          {!readOnly && (
            <Button
              look="soft"
              tone="grey"
              icon="plus"
              label={t('mobile.mfg2.pln.routing.add_op')}
              onPress={() => change(withNewOperation)}
            />
          )}
          <Text style={kit.muted}>{t('mobile.mfg2.pln.routing.time_hint')}</Text>
        </FormSection>
      </Locked>
      <FormSection
        icon="calculator-variant-outline"
        title={t('mobile.mfg2.pln.routing.total_min', { qty: serverQty(qty), uom: unitText(product?.unit) })}
      >
        <Pair
          label={t('mobile.mfg2.pln.routing.time')}
          value={joined(
            `${cost.minutes.toFixed(1)} ${t('mobile.mfg2.pln.routing.min')}`,
            `${(cost.minutes / 60).toFixed(2)} ${t('mobile.mfg2.pln.routing.hours')}`,
          )}
        />
        <Pair label={t('mobile.mfg2.pln.routing.labor_cost')} value={money(roundMoney(cost.labor))} />
        <Pair label={t('mobile.mfg2.pln.routing.machine_cost')} value={money(roundMoney(cost.machine))} />
        {data && (
          <Text style={kit.muted}>
            {joined(
              `${t('mobile.mfg2.pln.routing.labor_cost')}: ${saved(data.labor_cost)}`,
              `${t('mobile.mfg2.pln.routing.machine_cost')}: ${saved(data.machine_cost)}`,
            )}
          </Text>
        )}
      </FormSection>
    </FormScreen>
  );
}
