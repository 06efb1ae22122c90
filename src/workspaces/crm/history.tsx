import { Text, View } from 'react-native';
import { fmtDateTime, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { CrmEvent } from './records';

type Props = { title: string; events: readonly CrmEvent[]; textOf: (event: CrmEvent) => string };

/** All that has happened to a lead or a deal. */
export const History = ({ title, events, textOf }: Props) =>
  events.length > 0 && (
    <>
      <SectionLabel>{title}</SectionLabel>
      <Panel gap={0}>
        {events.map((event, i) => (
          <View key={event.id} style={[{ paddingVertical: 8 }, i > 0 && kit.divided]}>
            <Text style={kit.text}>{textOf(event)}</Text>
            <Text style={kit.muted}>{joined(fmtDateTime(event.at), event.actor_name)}</Text>
          </View>
        ))}
      </Panel>
    </>
  );
