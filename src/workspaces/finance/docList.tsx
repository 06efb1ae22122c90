import { type ReactElement, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { PageResult } from '@/core/api';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox } from '@/ui/form';
import { AddButton } from '@/ui/listKit';
import { PagedList } from '@/ui/pagedList';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { usePaged } from '@/ui/usePaged';

type Props<T, S extends string> = {
  load: (filter: { q: string; status: S | null }, offset: number) => Promise<PageResult<T>>;
  statuses: readonly S[];
  labelOf: (status: S) => string;
  placeholder: string;
  empty: string;
  add?: Parameters<typeof AddButton>[0] | null;
  row: (row: T) => ReactElement;
};

/** Documents by status, with a search and how many there are. */
export function DocList<T extends { id: string }, S extends string>(p: Props<T, S>) {
  const { t } = useTranslation();
  const [status, setStatus] = useState<S | null>(null);
  const [text, setText] = useState('');
  const q = useDebounced(text).trim();
  const list = usePaged((offset) => p.load({ q, status }, offset), JSON.stringify([q, status]));
  return (
    <PagedList
      list={list}
      keyOf={(row) => row.id}
      row={p.row}
      empty={p.empty}
      head={
        <>
          {p.add && <AddButton {...p.add} />}
          <SearchBox placeholder={p.placeholder} value={text} onChangeText={setText} />
          <ChipSet
            options={[null, ...p.statuses]}
            value={status}
            onChange={(one) => setStatus(one === status ? null : one)}
            labelOf={(one) => (one ? p.labelOf(one) : t('mobile.fin2.all'))}
            look="tint"
          />
          {list.items && <Text style={kit.strong}>{t('mobile.fin2.count', { count: list.total })}</Text>}
        </>
      }
    />
  );
}
