import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { Lifetime } from '@/workspaces/avto/car/lifetime';
import { carTitle } from '@/workspaces/avto/cars';
import { avtoErr } from '@/workspaces/avto/errors';
import { CaseCard } from '@/workspaces/avto/scrap/caseCard';
import { RemovedParts } from '@/workspaces/avto/scrap/removedParts';
import { termsOf, useManages } from '@/workspaces/avto/scrap/rules';
import { StartCard } from '@/workspaces/avto/scrap/startCard';
import { fetchScrap } from '@/workspaces/avto/scraps';

export default function ScrapScreen() {
  const { id = '' } = useParams();
  return <ScrapCase key={id} id={id} />;
}

/** The end of a car: its papers, its metal and the parts that others can use. */
function ScrapCase({ id }: { id: string }) {
  const { t } = useTranslation();
  const manages = useManages();
  const record = useRecord(() => fetchScrap(id), { errorText: avtoErr, terms: termsOf });
  return (
    <RecordPage record={record}>
      {(view) => {
        const { vehicle, scrap, lifetime } = view;
        return (
          <>
            <Panel gap={4}>
              <Text style={kit.heading}>{carTitle(vehicle)}</Text>
              <Text style={kit.muted}>{joined(`VIN ${vehicle.vin}`, vehicle.plate)}</Text>
              {scrap && <Pill tone="red" label={t(scrap.status === 'closed' ? 'lifeA.closed' : 'avto.st_scrapped')} />}
            </Panel>
            {!scrap && manages && <StartCard view={view} record={record} />}
            {!scrap && !manages && <Text style={kit.muted}>{t('mobile.avto2.not_scrapped')}</Text>}
            {scrap && <CaseCard view={view} scrap={scrap} record={record} />}
            {lifetime && <Lifetime lifetime={lifetime} signed />}
            <RemovedParts view={view} record={record} />
          </>
        );
      }}
    </RecordPage>
  );
}
