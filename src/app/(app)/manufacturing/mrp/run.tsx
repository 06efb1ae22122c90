import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FlatList, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { joined } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Grouped } from '@/ui/groupedList';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useRecord } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { HorizonChips } from '@/workspaces/manufacturing/kit';
import type { Horizon } from '@/workspaces/manufacturing/mps';
import { CREATABLE, fetchMrpRun, isCreatable, type MrpCreateResult, mrpCreate } from '@/workspaces/manufacturing/mrp';
import { Chosen, Created, Suggestion } from '@/workspaces/manufacturing/plan/runCards';
import { useTicks } from '@/workspaces/manufacturing/plan/ticks';

const ACTIONS = [...CREATABLE, 'on_order', 'in_stock'] as const;

/** What has to be made, bought and fetched in the coming weeks, over all levels of the recipes. */
export default function MrpRun() {
  const { t } = useTranslation();
  const page = useRef<FlatList>(null);
  const plans = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.plan'));
  const [weeks, setWeeks] = useState<Horizon>(8);
  /** Null: only that the documents are there is known. */
  const [made, setMade] = useState<MrpCreateResult | null>();
  const asked = useRef<readonly string[]>([]); // what is being created
  const record = useRecord(() => fetchMrpRun(weeks), {
    question: String(weeks),
    focus: false,
    errorText: mfgErr,
    terms: ({ suggestions }) =>
      suggestions
        .filter(({ key }) => asked.current.includes(key))
        .map((one) => [one.key, numberOf(one.qty), one.supplier_id ?? null, isCreatable(one)]),
  });
  const { data } = record;
  const rows = data?.suggestions ?? [];
  const { ticked, toggle, hold, release } = useTicks(
    data,
    rows.filter(isCreatable).map(({ key }) => key),
  );
  const isOn = new Set(ticked);
  const create = () => {
    asked.current = ticked;
    hold();
    return record.act(
      'create',
      () => mrpCreate(weeks, ticked),
      (result) => {
        setMade(result);
        release();
        page.current?.scrollToOffset({ offset: 0, animated: false });
      },
    );
  };
  return (
    <View style={kit.page}>
      <ListFrame
        ref={page}
        items={data && rows}
        keyOf={({ key }) => key}
        gap={0}
        row={(one) => (
          <Grouped first={one === rows[0]} last={one === rows.at(-1)}>
            <Suggestion
              suggestion={one}
              first={one === rows[0]}
              ticks={plans}
              on={isOn.has(one.key)}
              onTick={() => toggle(one.key)}
            />
          </Grouped>
        )}
        head={
          <>
            <HorizonChips
              value={weeks}
              onChange={(next) => {
                release();
                setWeeks(next);
              }}
            />
            <Text style={kit.muted}>{t('mobile.mfg2.pln.mrp.timing_note')}</Text>
            {data && (
              <Text style={kit.muted}>
                {joined(
                  ...ACTIONS.map(
                    (action) => `${codeText('mobile.mfg2.pln.mrp.action.', action)}: ${data.counts?.[action] ?? 0}`,
                  ),
                )}
              </Text>
            )}
            {made !== undefined && <Created result={made} suggestions={rows} />}
          </>
        }
        empty={t('mobile.mfg2.pln.mrp.empty')}
        error={record.error}
        errorAbove
        refreshing={record.refreshing}
        onRefresh={() => {
          release();
          record.reload(true);
        }}
        foot={plans && data && <Chosen suggestions={rows.filter(({ key }) => isOn.has(key))} />}
      />
      {record.refusal && <Notice tone="red" text={record.refusal} onClose={() => record.refuse(null)} />}
      {plans && data && (
        <FooterButton
          icon="lightning-bolt"
          label={t('mobile.mfg2.pln.mrp.one_click.button', { count: ticked.length })}
          disabled={ticked.length === 0}
          busy={record.busy !== null}
          onPress={create}
        />
      )}
    </View>
  );
}
