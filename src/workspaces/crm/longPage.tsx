import { Children, type ComponentProps, isValidElement, type ReactElement, type ReactNode } from 'react';
import { Text, View } from 'react-native';
import { Grouped } from '@/ui/groupedList';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';

/** The rows of one card, each a child of a `LongPage`. */
export function rowsOf<R>(rows: readonly R[], row: (one: R, first: boolean) => ReactElement, empty: string) {
  const drawn = rows.map((one, i) => row(one, i === 0));
  if (rows.length === 0) drawn.push(<Text style={[kit.muted, { paddingVertical: 14 }]}>{empty}</Text>);
  return drawn.map((one, i) => (
    <Grouped key={i} first={i === 0} last={i === drawn.length - 1}>
      {one}
    </Grouped>
  ));
}

const isNextRow = (part: ReactNode) =>
  isValidElement<ComponentProps<typeof Grouped>>(part) && part.type === Grouped && !part.props.first;

type Props = Omit<ComponentProps<typeof ListFrame>, 'items' | 'keyOf' | 'row' | 'gap'> & {
  /** Nothing until there is an answer. */
  children: ReactNode;
};

/** A page with cards of any length: it draws what is in view. */
export function LongPage({ children, ...frame }: Props) {
  return (
    <ListFrame
      {...frame}
      items={children ? Children.toArray(children) : null}
      keyOf={(part) => (part as ReactElement).key ?? ''}
      row={(part) => <View style={!isNextRow(part as ReactNode) && { paddingTop: 12 }}>{part as ReactNode}</View>}
      gap={0}
    />
  );
}
