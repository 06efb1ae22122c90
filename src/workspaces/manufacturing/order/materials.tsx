import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Across, ChoiceChips } from '@/ui/form';
import { joined, money, NONE, serverQty, unbroken, writeNumber } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { QtyField } from '@/ui/numberField';
import { dotted, isBadQty } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useUnadded } from '@/ui/unadded';
import { useAction } from '@/ui/useAction';
import { unitText } from '../bom/units';
import { ISSUE_METHODS, type IssueMethod } from '../boms';
import { ChoiceField } from '../choiceField';
import { mfgErr } from '../errors';
import { ProductChoice, ProductField } from '../productField';
import {
  consumeMaterials,
  fetchOrderAudit,
  type PoMaterial,
  poAction,
  purchaseShortage,
  setIssueMethod,
  substituteMaterial,
} from '../productionOrders';
import { componentTypeText } from '../texts';
import type { BlockProps } from './actions';
import { isOpen, isWorking, stepsOf, usedOf } from './rules';

const useMay = () => {
  const claims = useAuthStore((session) => session.claims);
  return (...perms: string[]) => hasPerm(claims, ...perms);
};
const isStock = (line: PoMaterial) => line.component_product_id !== null;

/** Orders what the warehouse lacks. */
export function Shortage({ order, busy, act, refuse, tell }: BlockProps) {
  const { t } = useTranslation();
  const may = useMay();
  const [supplier_id, setSupplier] = useState<string | null>(null);
  const { busy: looking, run } = useAction(mfgErr);
  if (!order.has_shortage || !isOpen(order)) return null;
  const buy = async () => {
    if (!supplier_id) return;
    const title = t('mobile.mfg2.m1.po.create_po');
    try {
      const bought = (await fetchOrderAudit(order.id)).some(({ action }) => action === 'purchase_from_shortage');
      if (bought && !(await ask({ title, message: t('mobile.mfg2.m1.po.bought_already'), yes: title }))) return;
    } catch (e) {
      return refuse(mfgErr(e, 'purchase'));
    }
    await act(
      'purchase',
      ({ id, materials }) => {
        const short = materials.filter((line) => isStock(line) && Number(line.shortage) > 0);
        const lines = short.map((line) => ({ product_id: line.component_product_id ?? '', qty: line.shortage ?? 0 }));
        return purchaseShortage({ id, supplier_id, lines });
      },
      (made) => {
        setSupplier(null);
        const total = writeNumber(Number(made.total), { decimals: 2 });
        tell(t('mobile.mfg2.m1.po.po_created', { doc: made.doc_no, total }));
      },
    );
  };
  return (
    <Panel>
      <Notice tone="orange" text={t('mobile.mfg2.po.shortage_hint')} />
      {may('po.write') && (
        <>
          <ChoiceField
            from="suppliers"
            title={t('mobile.mfg2.m1.po.pick_supplier')}
            value={supplier_id}
            onChange={setSupplier}
          />
          <Button
            tone="orange"
            icon="cart-plus"
            label={t('mobile.mfg2.m1.po.create_po')}
            busy={looking !== null || busy === 'purchase'}
            disabled={!supplier_id}
            onPress={() => run('look', buy)} // pressed again meanwhile, it is one purchase
          />
        </>
      )}
    </Panel>
  );
}

/** What an order needs, and what of it was issued and used. */
export function Materials(block: BlockProps) {
  const { t } = useTranslation();
  const { order, busy, act } = block;
  const may = useMay();
  const [used, setUsed] = useState<Record<string, string> | null>(null); // what is typed; null while nobody does
  const issues = may('production_order.issue');
  const uses = issues && isWorking(order);
  useUnadded(
    t('mobile.mfg2.po.materials'),
    Object.values(used ?? {})
      .join('')
      .trim() !== '',
  );
  const save = async () => {
    const lines = usedOf(used ?? {});
    if (lines.length === 0) return setUsed(null);
    await act(
      'consume',
      ({ id }) => consumeMaterials(id, lines),
      () => setUsed(null),
    );
  };
  const { status } = order;
  return (
    <Panel title={t('mobile.mfg2.po.materials')}>
      {order.materials.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.po.no_materials')}</Text>}
      {order.materials.map((line) => (
        <Material
          key={line.id}
          line={line}
          {...block}
          used={uses && used ? (used[line.id] ?? null) : undefined}
          onUse={(text) => setUsed((all) => ({ ...all, [line.id]: text }))}
        />
      ))}
      {uses && !used && (
        <Button
          look="soft"
          tone="orange"
          icon="scale-balance"
          label={t('mobile.mfg2.m1.po.record_consumption')}
          onPress={() => setUsed({})}
        />
      )}
      {uses && used && (
        <Across>
          <Button tone="green" label={t('common.save')} busy={busy === 'consume'} onPress={save} />
          <Button look="soft" tone="grey" label={t('common.cancel')} onPress={() => setUsed(null)} />
        </Across>
      )}
      {issues && (status === 'approved' || status === 'released') && (
        <Button
          look="soft"
          tone="blue"
          icon="lock-outline"
          label={t('mobile.mfg2.po.reserve')}
          busy={busy === 'reserve'}
          onPress={() => act('reserve', ({ id }) => poAction(id, 'reserve'))}
        />
      )}
      {issues && status === 'material_reserved' && (
        <Button
          look="soft"
          tone="grey"
          icon="lock-open-outline"
          label={t('mobile.mfg2.po.unreserve')}
          busy={busy === 'unreserve'}
          onPress={() => act('unreserve', ({ id }) => poAction(id, 'unreserve'))}
        />
      )}
    </Panel>
  );
}

type MaterialProps = BlockProps & {
  line: PoMaterial;
  /** What was typed as used; null for nothing yet, undefined while nobody is asked. */
  used: string | null | undefined;
  onUse: (text: string) => void;
};

function Material({ line, used, onUse, ...block }: MaterialProps) {
  const { t } = useTranslation();
  const unit = unitText(line.uom);
  const stock = isStock(line);
  const type = componentTypeText(line.component_type);
  const variance = Number(line.variance ?? 0);
  const figure = (label: string, value: PoMaterial['required_qty']) => `${label} ${serverQty(value)}`;
  const there = Number(line.consumed_qty) > 0 ? line.consumed_qty : line.issued_qty;
  return (
    <View style={[kit.divided, { gap: 6, paddingVertical: 10 }]}>
      <Text style={kit.strong}>
        {line.component_name || type}
        {!stock && line.component_name && <Text style={kit.muted}>{`  ${type}`}</Text>}
      </Text>
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${figure(t('mobile.mfg2.po.required'), line.required_qty)} ${unit}`,
            stock && figure(t('mobile.mfg2.po.issued'), line.issued_qty),
            stock && Number(line.reserved_qty) > 0 && figure(t('mobile.mfg2.po.reserved'), line.reserved_qty),
            stock && line.free_available !== null && figure(t('mobile.mfg2.po.free'), line.free_available),
            money(line.line_cost),
          ),
        )}
      </Text>
      {Number(line.shortage) > 0 && (
        <Text style={[kit.strong, { color: colors.danger }]}>
          {`${t('mobile.mfg2.po.short')}: ${serverQty(line.shortage)} ${unit}`}
        </Text>
      )}
      {stock && variance !== 0 && (
        <Text style={[kit.text, { color: colors.warning }]}>
          {`${t('mobile.mfg2.m1.po.variance')}: ${variance > 0 ? '+' : ''}${serverQty(line.variance)}`}
        </Text>
      )}
      {stock && used !== undefined && (
        <QtyField label={t('mobile.mfg2.m1.po.consumed')} value={used ?? serverQty(there)} onChange={onUse} />
      )}
      {stock && <IssueWay line={line} {...block} />}
    </View>
  );
}

/** How a material leaves the warehouse, and for which operation. */
function IssueWay({ line, order, actInTurn }: BlockProps & { line: PoMaterial }) {
  const { t } = useTranslation();
  const may = useMay();
  const method = line.issue_method ?? 'manual';
  const steps = stepsOf(order.operations);
  const seq = line.operation_seq === null ? null : String(line.operation_seq);
  const nameOf = (way: IssueMethod) => t(`mobile.mfg2.ord.mat.${way}`);
  if (!isOpen(order) || !may('production_order.create', 'production_order.issue')) {
    const step = seq && (steps.find(({ id }) => id === seq)?.label ?? seq);
    return (
      <Text style={kit.muted}>
        {joined(
          `${t('mobile.mfg2.ord.mat.issue_method')}: ${nameOf(method)}`,
          step && `${t('mobile.mfg2.ord.mat.operation')}: ${step}`,
        )}
      </Text>
    );
  }
  const change = (part: { issue_method?: IssueMethod; operation_seq?: number | null }) =>
    actInTurn('issue_method', ({ id, materials }) => {
      const now = materials.find((one) => one.id === line.id) ?? line;
      const { issue_method, operation_seq } = now;
      return setIssueMethod(id, {
        material_id: line.id,
        ...{ issue_method: issue_method ?? 'manual', operation_seq, ...part },
      });
    });
  return (
    <>
      <ChoiceChips
        label={t('mobile.mfg2.ord.mat.issue_method')}
        options={ISSUE_METHODS}
        selected={method}
        onSelect={(way) => way !== method && change({ issue_method: way })}
        labelOf={nameOf}
      />
      {steps.length > 0 && (
        <SelectField
          title={t('mobile.mfg2.ord.mat.operation')}
          captioned
          options={[{ id: null, label: t('mobile.mfg2.ord.mat.any_operation') }, ...steps]}
          selectedId={seq}
          onSelect={(id) => change({ operation_seq: id === null ? null : Number(id) })}
        />
      )}
    </>
  );
}

/** Takes another product, or another quantity, for what has not been issued yet. */
export function Substitution({ order, busy, act, refuse }: BlockProps) {
  const { t } = useTranslation();
  const may = useMay();
  const [chosen, choose] = useState<string | null>(null);
  const [product, setProduct] = useState<string | null>(null);
  const [typed, setTyped] = useState<string | null>(null); // until then it is what the line needs
  const lines = order.materials.filter((line) => isStock(line) && !(Number(line.issued_qty) > 0));
  if (!isOpen(order) || !may('production_order.create') || lines.length === 0) return null;
  const line = lines.find(({ id }) => id === chosen);
  const qty = typed ?? String(Number(line?.required_qty ?? 0));
  const pick = (id: string | null) => {
    choose(id);
    setProduct(null);
    setTyped(null);
  };
  const substitute = async () => {
    if (!line) return;
    if (isBadQty(qty)) return refuse(t('mobile.mfg2.errors.bad_qty'));
    const body = { material_id: line.id, new_product_id: product, required_qty: dotted(qty) || null };
    await act(
      'substitute',
      ({ id }) => substituteMaterial(id, body),
      () => pick(null),
    );
  };
  return (
    <Panel title={t('mobile.mfg2.m1.po.substitute')}>
      <SelectField
        captioned
        icon="package-variant"
        title={t('mobile.mfg2.m1.bom.component')}
        placeholder={`${t('mobile.mfg2.m1.bom.component')}…`}
        options={lines.map(({ id, component_name }) => ({ id, label: component_name || NONE }))}
        selectedId={line?.id}
        onSelect={pick}
      />
      {line && (
        <ProductChoice>
          <ProductField
            title={t('mobile.mfg2.m1.po.substitute_with')}
            none={t('mobile.mfg2.m1.po.substitute_keep')}
            value={product}
            onChange={setProduct}
          />
          <QtyField label={t('mobile.mfg2.po.required')} value={qty} onChange={setTyped} />
          <Button
            look="soft"
            tone="blue"
            label={t('mobile.mfg2.m1.po.do_substitute')}
            busy={busy === 'substitute'}
            disabled={!product && !qty.trim()}
            onPress={substitute}
          />
        </ProductChoice>
      )}
    </Panel>
  );
}
