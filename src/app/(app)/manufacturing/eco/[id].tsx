import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { fmtDate, fmtDateTime, joined } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { Approvals } from '@/workspaces/manufacturing/eco/approvals';
import { CompareView } from '@/workspaces/manufacturing/eco/compareView';
import { type Eco, fetchEco } from '@/workspaces/manufacturing/ecos';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { bomStatusText, ECO_TONE, ecoStatusText } from '@/workspaces/manufacturing/texts';

/** An order to change a recipe: what changes, and who has approved it. */
export default function EcoScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const claims = useAuthStore((session) => session.claims);
  const record = useRecord(() => fetchEco(id), {
    question: id,
    errorText: mfgErr,
    terms: ({ compare }) => compare ?? null,
  });
  useHeader({ title: record.data?.eco_no ?? t('mobile.mfg2.hub.eco') });
  return (
    <RecordPage record={record}>
      {(eco) => (
        <>
          <Facts eco={eco} />
          <Approvals
            eco={eco}
            acts={hasPerm(claims, 'manufacturing.eco', 'bom.approve')}
            busy={record.busy}
            act={record.act}
          />
          {eco.compare ? (
            <CompareView compare={eco.compare} />
          ) : (
            <Text style={kit.muted}>{t('mobile.mfg2.pln.compare.none')}</Text>
          )}
        </>
      )}
    </RecordPage>
  );
}

function Facts({ eco }: { eco: Eco }) {
  const { t } = useTranslation();
  const router = useRouter();
  const sees = useAuthStore(({ claims }) => hasPerm(claims, 'bom.view'));
  const { new_bom_id, new_bom_status } = eco;
  const edits = new_bom_status === 'draft' || new_bom_status === 'rejected';
  return (
    <Panel title={eco.title}>
      <Pill label={ecoStatusText(eco.status)} tone={toneOf(ECO_TONE, eco.status)} />
      <Pair none="—" label={t('mobile.mfg2.pln.eco.product')} value={eco.product_name} />
      <Pair none="—" label={t('mobile.mfg2.pln.eco.initiator')} value={eco.requested_by_name} />
      <Pair none="—" label={t('mobile.mfg2.pln.eco.old_version')} value={eco.bom_label} />
      <Pair
        none="—"
        label={t('mobile.mfg2.pln.eco.new_version')}
        value={joined(eco.new_bom_label, new_bom_status && bomStatusText(new_bom_status))}
      />
      <Pair label={t('mobile.mfg2.pln.eco.created')} value={fmtDateTime(eco.created_at)} />
      <Pair
        label={t('mobile.mfg2.pln.eco.effective')}
        value={eco.effective_date ? fmtDate(eco.effective_date) : t('mobile.mfg2.pln.eco.effective_now')}
      />
      {eco.applied_at && <Pair label={t('mobile.mfg2.pln.eco.applied_at')} value={fmtDateTime(eco.applied_at)} />}
      {eco.reason && <Text style={kit.text}>{`${t('mobile.mfg2.pln.eco.f_reason')}: ${eco.reason}`}</Text>}
      <Text style={kit.muted}>{t('mobile.mfg2.pln.eco.open_orders_note')}</Text>
      {new_bom_id && sees && (
        <Button
          leads
          look="soft"
          tone="blue"
          icon="pencil-outline"
          label={t(edits ? 'mobile.mfg2.pln.eco.edit_new' : 'mobile.mfg2.pln.eco.open_new')}
          onPress={() => router.navigate({ pathname: '/manufacturing/boms/[id]', params: { id: new_bom_id } })}
        />
      )}
    </Panel>
  );
}
