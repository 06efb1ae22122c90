import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useSyncStore } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { Across, Field } from '@/ui/form';
import { NONE, serverQty, uom } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { QtyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { ProductChoice, ProductField } from '../productField';
import type { FloorMaterials } from '../shopfloor';
import type { PanelProps, Refuse, Typed } from './panels';
import { isMore, type Material, type MaterialsForm, materialsFault, materialsOf, usedOf } from './rules';

type Props = Pick<PanelProps, 'state' | 'busy' | 'onClose'> &
  Typed<MaterialsForm> & {
    /** True when it is saved. */
    save: (body: Omit<FloorMaterials, 'client_action_id'>, form: object) => Promise<boolean>;
    refuse: Refuse;
  };

/** What the operation has really used up, also what the recipe does not name. */
export function MaterialsPanel({ state, form, setForm, busy, save, refuse, onClose }: Props) {
  const { t } = useTranslation();
  const online = useSyncStore((sync) => sync.online);
  const set = (change: Partial<MaterialsForm>) => setForm((now) => ({ ...now, ...change }));
  const lines = state.wo.materials.filter((one) => one.material_id && one.for_this_op !== false);
  const send = async () => {
    const fault = materialsFault(form, lines);
    if (fault) return refuse(t(fault.key, { name: fault.name }));
    const body = materialsOf(form, lines);
    if (!body || (await save(body, form))) onClose();
  };
  return (
    <Panel title={t('mobile.mfg2.floor3.materials_title')} edge={TINT.teal.fg} gap={14}>
      {!online && <Notice tone="orange" icon="wifi-off" text={t('mobile.mfg2.floor3.materials_online')} />}
      {lines.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.floor3.no_materials')}</Text>}
      {lines.map((line) => (
        <Used
          key={line.material_id}
          line={line}
          typed={form.used[line.material_id]}
          onChange={(used) => set({ used: { ...form.used, [line.material_id]: used } })}
        />
      ))}
      <View style={[kit.divided, { gap: 12, paddingTop: 14 }]}>
        <Text style={kit.strong}>{t('mobile.mfg2.floor3.add_title')}</Text>
        <ProductChoice>
          <ProductField
            title={t('mobile.mfg2.floor.material')}
            none={t('mobile.mfg2.floor.choose')}
            value={form.product}
            onChange={(product) => set({ product })}
          />
        </ProductChoice>
        {form.product && (
          <>
            <SelectField
              title={t('mobile.mfg2.floor3.instead_of')}
              captioned
              icon="swap-horizontal"
              options={[
                { id: null, label: t('mobile.mfg2.floor3.extra_only') },
                ...lines.map(({ material_id, name }) => ({ id: material_id, label: name })),
              ]}
              selectedId={form.insteadOf}
              onSelect={(insteadOf) => set({ insteadOf })}
            />
            <QtyField label={t('mobile.mfg2.floor.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
            <Field
              required
              label={t('mobile.mfg2.floor3.add_why')}
              value={form.why}
              onChangeText={(why) => set({ why })}
            />
          </>
        )}
      </View>
      <Across>
        <Button size="l" look="soft" tone="grey" label={t('common.cancel')} onPress={onClose} />
        <Button size="l" tone="teal" label={t('common.save')} busy={busy} disabled={!online} onPress={send} />
      </Across>
    </Panel>
  );
}

type Qty = { qty: string; why: string };
type UsedProps = { line: Material; typed?: Qty; onChange: (typed: Qty) => void };
function Used({ line, typed = { qty: '', why: '' }, onChange }: UsedProps) {
  const { t } = useTranslation();
  const { consumed_qty: used, required_qty: plan } = line;
  return (
    <View style={{ gap: 6 }}>
      <Text style={kit.strong}>{line.name || NONE}</Text>
      <Text style={kit.muted}>
        {t('mobile.mfg2.floor3.mat_plan', { plan: serverQty(plan), used: serverQty(usedOf(line)), uom: uom(line.uom) })}
      </Text>
      <QtyField
        accessibilityLabel={`${t('mobile.mfg2.floor3.actual_used')}: ${line.name}`}
        label={t('mobile.mfg2.floor3.actual_used')}
        placeholder={serverQty(numberOf(used) > 0 ? used : plan)}
        value={typed.qty}
        onChange={(qty) => onChange({ ...typed, qty })}
      />
      {isMore(line, typed.qty) && (
        <Field
          required
          label={t('mobile.mfg2.floor3.extra_why')}
          value={typed.why}
          onChangeText={(why) => onChange({ ...typed, why })}
        />
      )}
    </View>
  );
}
