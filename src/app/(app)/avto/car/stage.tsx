import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { tell } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT, toneOf } from '@/ui/theme';
import { RadioMark } from '@/ui/tickBox';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { StagePill } from '@/workspaces/avto/car/carLine';
import { carTitle, vinTail } from '@/workspaces/avto/cars';
import { avtoErr } from '@/workspaces/avto/errors';
import { moveShipment } from '@/workspaces/avto/shipments';
import { IMPORT_STAGES, STAGE_TONE, type Stage, stagesAfter } from '@/workspaces/avto/stages';
import { fetchVehicle, moveStage } from '@/workspaces/avto/vehicles';

const stageText = (stage: Stage) => codeText('avto.st_', stage);

/** Moves a car, or all cars of a shipment, to another stage. */
export default function ChangeStage() {
  const { id = '', shipment, ref = '' } = useParams();
  return shipment ? <OfShipment key={shipment} id={shipment} title={ref} /> : <OfCar key={id} id={id} />;
}

function OfCar({ id }: { id: string }) {
  const { t } = useTranslation();
  const [stage, setStage] = useState<Stage | null>(null);
  const [note, setNote] = useState('');
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  const record = useRecord(() => fetchVehicle(id), { errorText: avtoErr, terms: (car) => car.stage });
  const close = useClose(`/avto/car/${encodeURIComponent(id)}`);
  const car = record.data;
  const offered = car ? stagesAfter(car.stage) : [];
  const chosen = offered.find((one) => one === stage); // none once a colleague has moved the car
  return (
    <FormScreen
      record={record}
      readOnly={offered.length === 0}
      disabled={!chosen || !manages}
      saveLabel={chosen ? t('avto.move_to', { s: stageText(chosen) }) : t('mobile.avto.change_stage')}
      onSave={async () => {
        if (chosen) await record.act('move', () => moveStage(id, chosen, note.trim()), close);
      }}
    >
      {car && (
        <Panel>
          <Text style={kit.heading}>{carTitle(car)}</Text>
          <Text style={kit.muted}>VIN {vinTail(car)}</Text>
          <View style={s.line}>
            <Text style={kit.text}>{t('mobile.avto.now')}</Text>
            <StagePill stage={car.stage} />
          </View>
        </Panel>
      )}
      {offered.length === 0 ? (
        <Text style={kit.text}>{t('mobile.avto.stage_locked_here')}</Text>
      ) : (
        <>
          <Choices
            stages={offered}
            value={chosen}
            onChange={(next) => {
              record.refuse(null);
              setStage(next);
            }}
          />
          <Field
            multiline
            placeholder={t('avto.note')}
            accessibilityLabel={t('avto.note')}
            value={note}
            onChangeText={setNote}
          />
        </>
      )}
    </FormScreen>
  );
}

function OfShipment({ id, title }: { id: string; title: string }) {
  const { t } = useTranslation();
  const [stage, setStage] = useState<(typeof IMPORT_STAGES)[number] | null>(null);
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  const record = useRecord(null, { errorText: avtoErr });
  const close = useClose('/avto/import');
  const done = ({ moved }: { moved: number }) => {
    tell(t('avto.moved_n', { n: moved }));
    close();
  };
  return (
    <FormScreen
      record={record}
      disabled={!stage || !manages}
      saveLabel={t('avto.move_all')}
      onSave={async () => {
        if (stage) await record.act('move', () => moveShipment(id, stage), done);
      }}
    >
      <Panel>
        <Text style={kit.heading}>{`${t('avto.container')}: ${title}`}</Text>
        <Text style={kit.muted}>{t('mobile.avto.shipment_hint')}</Text>
      </Panel>
      <Choices
        stages={IMPORT_STAGES}
        value={stage}
        onChange={(next) => {
          record.refuse(null);
          setStage(next);
        }}
      />
    </FormScreen>
  );
}

type ChoicesProps<S extends Stage> = { stages: readonly S[]; value?: S | null; onChange: (stage: S) => void };

function Choices<S extends Stage>({ stages, value, onChange }: ChoicesProps<S>) {
  const { t } = useTranslation();
  return (
    <>
      <SectionLabel>{t('mobile.avto.new_stage')}</SectionLabel>
      <Panel pad={0} gap={0}>
        {stages.map((stage, i) => {
          const on = stage === value;
          return (
            <Tap
              key={stage}
              role="radio"
              on={on}
              onPress={() => onChange(stage)}
              style={[s.choice, i > 0 && kit.divided]}
            >
              <RadioMark on={on} />
              <View style={[s.dot, { backgroundColor: TINT[toneOf(STAGE_TONE, stage)].fg }]} />
              <Text style={[on ? kit.strong : kit.text, kit.fill]}>{stageText(stage)}</Text>
            </Tap>
          );
        })}
      </Panel>
    </>
  );
}

const s = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  choice: { ...kit.row, minHeight: 48, paddingHorizontal: 14, paddingVertical: 8 },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
