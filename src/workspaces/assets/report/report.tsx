import type { ReactElement, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Grouped } from '@/ui/groupedList';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { FaExports } from '../kit';
import type { Slice } from './slices';

type Props<S> = {
  hint: string;
  filters?: ReactNode;
  /** Between the files and the cards, and below these. */
  head?: ReactNode;
  foot?: ReactNode;
  empty?: string;
  /** Of the report itself, and the name of its files. */
  path: string;
  file: string;
  /** What `useFresh` tells of the answer. */
  answer: { data: unknown; error: string | null; reload: () => unknown };
  slices: Slice<S>[];
  row: (slice: Slice<S>) => ReactElement;
};

/** A report on the register: what it is about, its files, and cards of any length. */
export function AssetReport<S>({ hint, filters, head, foot, empty, path, file, answer, slices, row }: Props<S>) {
  const { t } = useTranslation();
  return (
    <ListFrame
      gap={0}
      items={answer.data ? slices : null}
      keyOf={({ key }) => key}
      row={(slice) => (
        <View style={slice.last && styles.apart}>
          <Grouped first={slice.first} last={slice.last}>
            {row(slice)}
          </Grouped>
        </View>
      )}
      head={
        <>
          <Text style={kit.muted}>{hint}</Text>
          {filters}
          <FaExports path={path} name={file} />
          {head}
        </>
      }
      error={answer.error}
      errorAbove
      empty={empty ?? t('mobile.fa3.empty')}
      foot={foot}
      onRefresh={answer.error ? () => answer.reload() : undefined}
    />
  );
}

const styles = StyleSheet.create({ apart: { paddingBottom: 10 } });
