import type { ComponentProps, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { LongPage } from '@/ui/longPage';
import { Notice } from '@/ui/notice';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { useFresh } from '@/ui/useFresh';
import type { useRecord } from '@/ui/useRecord';
import { useRestaurant } from './useRestaurant';

/** Chooses the restaurant that all these screens are about, where there are several. */
export function RestaurantSwitcher() {
  const { t } = useTranslation();
  const { list, rid, setRid } = useRestaurant();
  if (list.length < 2) return null;
  return (
    <SelectField
      title={t('mobile.rest2.restaurant')}
      icon="silverware-fork-knife"
      options={list.map(({ id, name }) => ({ id, label: name }))}
      selectedId={rid}
      onSelect={(id) => id && setRid(id)}
    />
  );
}

type ToldProps = { wrong?: string | null; onWrongRead?: () => void; notice?: string | null; onNoticeRead?: () => void };
/** Above a page, always in view: what went wrong, else what was done. */
export function Told({ wrong, onWrongRead, notice, onNoticeRead }: ToldProps) {
  if (!wrong && !notice) return null;
  return (
    <View style={s.told}>
      {wrong ? (
        <Notice tone="red" text={wrong} onClose={onWrongRead} />
      ) : (
        <Notice tone="green" text={notice ?? ''} onClose={onNoticeRead} />
      )}
    </View>
  );
}

type Shown<T> = Pick<ReturnType<typeof useFresh<T>>, 'data' | 'error' | 'refreshing' | 'reload'> &
  Partial<Pick<ReturnType<typeof useRecord>, 'refusal' | 'refuse'>>;
type Props<T> = Omit<ComponentProps<typeof LongPage>, 'children' | 'error' | 'refreshing' | 'onRefresh' | 'waits'> & {
  /** What `useFresh` or `useRecord` tells, asked by `useRestaurant().of`. */
  record: Shown<T>;
  /** What an action has done. */
  notice?: string | null;
  onNoticeRead?: () => void;
  /** All that is told lies over the lower edge: the cards stay where they are under the finger. */
  toldBelow?: boolean;
  /** Cards, and long ones as `Rows`. */
  children: (data: T) => ReactNode;
};

/** The page of what belongs to a restaurant: with its choice, and what went wrong above it, always in view. */
export function RestaurantPage<T>({ record, notice, onNoticeRead, toldBelow, head, children, ...page }: Props<T>) {
  const place = useRestaurant();
  const { bottom } = useSafeAreaInsets();
  const { data, error, refusal, refuse, refreshing, reload } = record;
  const late = data === null ? null : (error ?? place.error); // without an answer the page itself tells why
  const told = (refusal || late || notice) && (
    <View style={toldBelow && [s.below, { paddingBottom: bottom }]}>
      {refusal && late !== refusal && <Told wrong={late} />}
      <Told
        wrong={refusal ?? late}
        onWrongRead={refusal && refuse ? () => refuse(null) : undefined}
        notice={notice}
        onNoticeRead={onNoticeRead}
      />
    </View>
  );
  return (
    <View style={kit.page}>
      {!toldBelow && told}
      <View style={kit.fill}>
        <LongPage
          {...page}
          head={
            <>
              <RestaurantSwitcher />
              {head}
            </>
          }
          foot={toldBelow && <View style={s.room} />}
          waits={data === null}
          error={data === null ? error : null}
          refreshing={refreshing}
          onRefresh={() => {
            place.reload();
            return reload(true);
          }}
        >
          {data !== null && children(data)}
        </LongPage>
      </View>
      {toldBelow && told}
    </View>
  );
}

const s = StyleSheet.create({
  told: { paddingHorizontal: 16, paddingVertical: 8 },
  below: { position: 'absolute', right: 0, bottom: 0, left: 0, backgroundColor: colors.bg },
  room: { height: 96 }, // so that the last card can be moved out from under it
});
