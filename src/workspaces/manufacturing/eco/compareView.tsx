import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import type { EcoCompare } from '../ecos';
import { changedOperations, costChange, lineRows, operationRows } from './changes';

const KIND_TONE = { added: 'green', removed: 'red', changed: 'orange' } as const;

/** How the new version of the recipe differs from the old one. */
export function CompareView({ compare: { a, b, lines, operations } }: { compare: EcoCompare }) {
  const { t } = useTranslation();
  const changed = changedOperations(operations);
  const cost = (label: string, old: typeof a.unit_cost, fresh: typeof b.unit_cost) => {
    const { text, color } = costChange(old, fresh);
    return <Pair stacked label={label} value={text} color={color} />;
  };
  return (
    <Panel title={t('mobile.mfg2.pln.compare.title', { a: a.label, b: b.label })}>
      {cost(t('mobile.mfg2.pln.compare.material_unit_cost'), a.unit_cost, b.unit_cost)}
      {a.full_unit_cost !== null &&
        b.full_unit_cost !== null &&
        cost(t('mobile.mfg2.pln.compare.full_unit_cost'), a.full_unit_cost, b.full_unit_cost)}
      <Text style={kit.heading}>{t('mobile.mfg2.pln.compare.lines')}</Text>
      {lines.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.pln.compare.no_line_changes')}</Text>}
      {lines.map((line, i) => (
        <Difference key={i} name={line.name} kind={line.kind} rows={lineRows(line)} />
      ))}
      <Text style={kit.heading}>{t('mobile.mfg2.pln.compare.operations')}</Text>
      {changed.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.pln.compare.no_op_changes')}</Text>}
      {changed.map((one) => (
        <Difference key={one.seq} name={`${one.seq}. ${one.name}`} rows={operationRows(one)} />
      ))}
    </Panel>
  );
}

function Difference({ name, kind, rows }: { name: string; kind?: string; rows: readonly string[] }) {
  return (
    <View style={{ gap: 2, paddingBottom: 6 }}>
      <View style={kit.wrap}>
        <Text style={kit.strong}>{name}</Text>
        {kind && <Pill label={codeText('mobile.mfg2.pln.compare.kind.', kind)} tone={toneOf(KIND_TONE, kind)} />}
      </View>
      {rows.map((text) => (
        <Text key={text} style={kit.muted}>
          {text}
        </Text>
      ))}
    </View>
  );
}
