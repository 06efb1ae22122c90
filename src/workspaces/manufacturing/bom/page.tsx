import { type ReactElement, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Grouped } from '@/ui/groupedList';
import { LineForm as LinesPage } from '@/ui/lineForm';
import { kit } from '@/ui/styles';
import type { Bom, BomTree } from '../boms';
import { useProducts } from '../lists';
import type { Routing } from '../routings';
import { Costs } from './costs';
import { type BomForm, type LineForm, newLine, operationsOf } from './form';
import { BomState, HeadFacts, HeadFields } from './head';
import { LineFacts, LineFields } from './line';
import { foldable, TreeHead, TreeNodeRow, type TreeRow, TreeSums, treeRows } from './structure';
import { unitLabel } from './units';

const LOCKED = ['approved', 'active'];

type Props = {
  /** The saved recipe. */
  bom: Bom | null;
  form: BomForm;
  set: (change: Partial<BomForm> | ((form: BomForm) => Partial<BomForm>)) => void;
  editable: boolean;
  tree: BomTree | null;
  routings: readonly Routing[];
  error: string | null;
  end: ReactNode;
  button: ReactNode;
};

/** What the page draws one by one, since there may be hundreds: components, their own parts, and what stands between. */
type Piece = LineForm | TreeRow | { key: string; piece: ReactElement };

export function BomPage({ bom, form, set, editable, tree, routings, ...page }: Props) {
  const { t } = useTranslation();
  const products = useProducts().data?.byId;
  const [folded, fold] = useState<ReadonlySet<string>>(new Set());
  const { lines } = form;
  const patch = (key: string, change: Partial<LineForm>) =>
    set(({ lines }) => ({ lines: lines.map((line) => (line.key === key ? { ...line, ...change } : line)) }));
  const remove = (key: string) => set(({ lines }) => ({ lines: lines.filter((line) => line.key !== key) }));
  const toggle = (key: string) =>
    fold((all) => new Set(all.has(key) ? [...all].filter((one) => one !== key) : [...all, key]));
  const operations = operationsOf(routings).map(({ seq, name }) => ({ id: String(seq), label: `${seq}. ${name}` }));
  const nodes = tree?.nodes;
  const parts = nodes ? treeRows(nodes, folded) : [];
  const folds = nodes ? foldable(nodes) : [];

  const drawLine = (line: LineForm) => (
    <Grouped first={false} last={false}>
      {editable ? (
        <View style={kit.divided}>
          <LineFields
            line={line}
            no={lines.indexOf(line) + 1}
            products={products}
            operations={operations}
            onChange={patch}
            onRemove={lines.length > 1 ? remove : undefined}
          />
        </View>
      ) : (
        <LineFacts line={line} products={products} first={false} />
      )}
    </Grouped>
  );
  const title = t('mobile.mfg2.bom.per_batch', { qty: form.output_qty || '1', uom: unitLabel(form.uom) });
  const pieces: Piece[] = [
    {
      key: 'lines',
      piece: (
        <Grouped first last={false}>
          <Text style={[kit.heading, s.title]} accessibilityRole="header">
            {title}
          </Text>
        </Grouped>
      ),
    },
    ...lines,
    {
      key: 'more lines',
      piece: (
        <Grouped first={false} last>
          {!editable && <View style={s.end} />}
          {editable && (
            <View style={[kit.divided, s.more]}>
              <Button
                look="soft"
                tone="grey"
                icon="plus"
                label={t('mobile.mfg2.m1.bom.add_line')}
                onPress={() => set(({ lines }) => ({ lines: [...lines, newLine()] }))}
              />
              <Text style={kit.muted}>{t('mobile.mfg2.pln.bom.line.hint')}</Text>
            </View>
          )}
        </Grouped>
      ),
    },
    {
      key: 'costs',
      piece: (
        <View style={s.costs}>
          <Costs form={form} products={products} tree={tree} editable={editable} />
        </View>
      ),
    },
  ];
  if (tree && parts.length > 0) {
    const head = <TreeHead tree={tree} folds={folds.length > 0} onFold={(all) => fold(new Set(all ? folds : []))} />;
    pieces.push(
      {
        key: 'tree',
        piece: (
          <Grouped first last={false}>
            {head}
          </Grouped>
        ),
      },
      ...parts,
      {
        key: 'tree sums',
        piece: (
          <Grouped first={false} last>
            <TreeSums tree={tree} />
          </Grouped>
        ),
      },
    );
  }

  return (
    <LinesPage
      lines={pieces}
      gap={0}
      row={(one) =>
        'piece' in one ? (
          one.piece
        ) : 'node' in one ? (
          <Grouped first={false} last={false}>
            <TreeNodeRow row={one} onFold={toggle} />
          </Grouped>
        ) : (
          drawLine(one)
        )
      }
      head={
        <>
          {bom && <BomState bom={bom} locked={!editable && LOCKED.includes(bom.status)} />}
          {editable || !bom ? (
            <HeadFields form={form} set={set} bom={bom} products={products} />
          ) : (
            <HeadFacts bom={bom} />
          )}
        </>
      }
      add={null}
      empty={null}
      {...page}
    />
  );
}

const s = StyleSheet.create({
  end: { height: 12 }, // the card's round corners need it
  title: { paddingVertical: 12 },
  more: { gap: 10, paddingVertical: 14 },
  costs: { paddingVertical: 10 },
});
