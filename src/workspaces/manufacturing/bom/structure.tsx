import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { decimal, joined, money, NONE, serverQty, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { BomTree, BomTreeNode } from '../boms';
import { componentTypeText } from '../texts';
import { unitText } from './units';

/** A component at some level; `open` tells whether what it consists of shows, and is null where there is nothing. */
export type TreeRow = { key: string; node: BomTreeNode; open: boolean | null };
type Nodes = readonly BomTreeNode[];

/** The rows to show. `folded` has the places of those whose parts are hidden, such as "0.2". */
export const treeRows = (nodes: Nodes, folded: ReadonlySet<string>, above = ''): TreeRow[] =>
  nodes.flatMap((node, i) => {
    const key = `${above}${i}`;
    const open = node.children.length > 0 ? !folded.has(key) : null;
    return [{ key, node, open }, ...(open ? treeRows(node.children, folded, `${key}.`) : [])];
  });
/** The places of all that have parts. */
export const foldable = (nodes: Nodes, above = ''): string[] =>
  nodes.flatMap(({ children }, i) =>
    children.length > 0 ? [`${above}${i}`, ...foldable(children, `${above}${i}.`)] : [],
  );

type HeadProps = { tree: BomTree; folds: boolean; onFold: (all: boolean) => void };

export function TreeHead({ tree, folds, onFold }: HeadProps) {
  const { t } = useTranslation();
  const link = (label: string, onPress: Press) => (
    <Tap role="link" onPress={onPress} style={s.link}>
      <Text style={kit.link}>{label}</Text>
    </Tap>
  );
  return (
    <View style={s.head}>
      <Text style={kit.heading} accessibilityRole="header">
        {unbroken(
          t('mobile.mfg4.tree.title', {
            qty: serverQty(tree.qty ?? 1),
            uom: unitText(tree.uom),
            product: tree.product_name ?? '',
          }).trim(),
        )}
      </Text>
      {folds && (
        <View style={kit.row}>
          {link(t('mobile.mfg4.tree.expand_all'), () => onFold(false))}
          {link(t('mobile.mfg4.tree.collapse_all'), () => onFold(true))}
        </View>
      )}
    </View>
  );
}

export function TreeNodeRow({ row, onFold }: { row: TreeRow; onFold: (key: string) => void }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { node, open } = row;
  const { bom_id } = node;
  return (
    <View style={[s.row, { paddingLeft: node.level * 16 }, row.key !== '0' && kit.divided]}>
      <View style={s.chevron}>
        {open !== null && (
          <Tap
            name={`${t(open ? 'mobile.mfg4.tree.collapse' : 'mobile.mfg4.tree.expand')}: ${node.name}`}
            onPress={() => onFold(row.key)}
          >
            <Icon name={open ? 'chevron-down' : 'chevron-right'} size={24} color={colors.textMuted} />
          </Tap>
        )}
      </View>
      <View style={kit.fill}>
        <View style={s.top}>
          <Text
            style={[
              kit.text,
              kit.fill,
              open !== null && kit.strong,
              !node.cost_included && { color: colors.textMuted },
            ]}
            numberOfLines={2}
          >
            {node.name}
          </Text>
          <Text style={kit.amount}>{unbroken(money(node.cost))}</Text>
        </View>
        <Text style={kit.muted}>
          {unbroken(
            joined(
              componentTypeText(node.component_type),
              node.qty !== null && `${serverQty(node.qty)} ${unitText(node.uom)}`,
              node.unit_cost !== null && `${decimal(node.unit_cost, 4)} ₼`,
            ),
          )}
        </Text>
        {bom_id && (
          <Tap
            role="link"
            onPress={() => router.push({ pathname: '/manufacturing/boms/[id]', params: { id: bom_id } })}
            style={s.link}
          >
            <Text style={kit.link}>{`${node.bom_no || t('mobile.mfg4.tree.sub_bom')} ›`}</Text>
          </Tap>
        )}
      </View>
    </View>
  );
}

export function TreeSums({ tree }: { tree: BomTree }) {
  const { t } = useTranslation();
  return (
    <View style={[s.sums, kit.divided]}>
      <Pair bold="value" label={t('mobile.mfg4.tree.material')} value={money(tree.material_cost ?? 0)} />
      <Pair
        label={t('mobile.mfg4.tree.labor', { hours: decimal(tree.hours ?? 0, 2) })}
        value={money(tree.labor_cost)}
      />
      <Pair label={t('mobile.mfg4.tree.machine')} value={money(tree.machine_cost)} />
      <Pair
        label={t('mobile.mfg4.tree.overhead', { pct: serverQty(tree.overhead_pct) })}
        value={money(tree.overhead_cost)}
      />
      <Pair bold="value" label={t('mobile.mfg4.tree.total')} value={money(tree.total_cost)} />
      <Pair
        bold="value"
        color={colors.primary}
        label={t('mobile.mfg4.tree.unit_cost', { uom: unitText(tree.uom) })}
        value={tree.unit_cost === null ? NONE : `${decimal(tree.unit_cost, 4)} ₼`}
      />
      <Text style={kit.muted}>{t('mobile.mfg4.tree.note')}</Text>
    </View>
  );
}

const s = StyleSheet.create({
  head: { gap: 4, paddingVertical: 10 },
  row: { flexDirection: 'row', gap: 6, paddingVertical: 9 },
  chevron: { width: 24 },
  top: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  link: { alignSelf: 'flex-start', paddingVertical: 4 },
  sums: { paddingVertical: 12 },
});
