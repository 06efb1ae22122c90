import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { fonts } from '@/ui/theme';
import { mask } from '@/workspaces/hr/kit';
import type { PayLine } from './runs';

type Line = Omit<PayLine, 'kind'>;
/** What a line of pay is called; the server's own label for a code without a text. */
export const lineName = ({ code, label }: Pick<Line, 'code' | 'label'>) => codeText('mobile.hr2.w.lines.', code, label);

const NAMED = ['EXTRA', 'OTHER_DEDUCTION']; // their label is a name of its own
/** The same with what tells it from others of its code: a name, or the number of a document. */
export function lineTitle({ code, label }: Pick<Line, 'code' | 'label'>): string {
  const name = lineName({ code, label });
  const own = NAMED.includes(code) ? label : /\(([^)]*)\)$/.exec(label)?.[1];
  return own && !name.includes(own) ? `${name} · ${own}` : name;
}

type Props = { title?: string; lines: readonly Line[]; titleOf?: (line: Line) => string };

/** Amounts of pay, each with how it was reckoned; nothing at all without a line. */
export function PayLines({ title, lines, titleOf = lineTitle }: Props) {
  if (lines.length === 0) return null;
  return (
    <Panel title={title}>
      {lines.map((line, i) => (
        <View key={`${line.code} ${i}`}>
          <Pair label={titleOf(line)} value={mask(line.amount)} />
          {!!line.formula && <Text style={[kit.muted, fonts.mono]}>{line.formula}</Text>}
        </View>
      ))}
    </Panel>
  );
}
