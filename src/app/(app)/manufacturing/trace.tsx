import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { SearchBox } from '@/ui/form';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { setParams, useParams } from '@/ui/useParams';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { FinishedLot } from '@/workspaces/manufacturing/trace/finished';
import { MaterialLot } from '@/workspaces/manufacturing/trace/material';
import { fetchTrace, type LotTrace } from '@/workspaces/manufacturing/traces';

/** Follows a lot: what went into it, and who got it. */
export default function TraceScreen() {
  const { t } = useTranslation();
  const lot = (useParams().lot ?? '').trim();
  const trace = useFresh(lot ? () => fetchTrace(lot) : null, { question: lot, focus: false, errorText: mfgErr });
  const search = (typed: string) => {
    if (typed !== lot) setParams({ lot: typed || undefined });
    else if (trace.error) trace.reload();
  };
  const retry = async () => trace.reload();
  return (
    <PageScroll>
      <Search key={lot} lot={lot} onSearch={search} />
      {!lot && <Text style={[kit.muted, s.hint]}>{t('mobile.mfg4.trace.hint')}</Text>}
      {lot && !trace.data && <PageState inline error={trace.busy ? null : trace.error} onRetry={retry} />}
      {lot && trace.data && <Answer key={`answer ${lot}`} lot={lot} trace={trace.data} />}
    </PageScroll>
  );
}

function Answer({ lot, trace }: { lot: string; trace: LotTrace }) {
  const { t } = useTranslation();
  if (trace.kind === 'finished') return <FinishedLot trace={trace} />;
  if (trace.kind === 'material') return <MaterialLot trace={trace} />;
  return <Notice tone="orange" text={t('mobile.mfg4.trace.not_found', { lot })} />;
}

function Search({ lot, onSearch }: { lot: string; onSearch: (lot: string) => void }) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState(lot);
  const search = () => onSearch(typed.trim());
  return (
    <View style={s.search}>
      <SearchBox
        placeholder={t('mobile.mfg4.trace.lot_ph')}
        selectTextOnFocus
        autoCapitalize="characters"
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={search}
      />
      <Button icon="magnify" label={t('mobile.mfg4.trace.search')} disabled={!typed.trim()} onPress={search} />
    </View>
  );
}

const s = StyleSheet.create({
  search: { gap: 8 },
  hint: { padding: 24, textAlign: 'center' },
});
