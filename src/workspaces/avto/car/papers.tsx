import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { DocType } from '../stages';
import type { AvtoVehicle, CarDocument } from '../vehicles';
import { CarPhoto } from './carPhoto';

/** Takes a picture: of the car, or of one of its papers. Null for who may not. */
type Snap = ((doc?: DocType) => void) | null;

function stateOf({ received, required_for_sale }: CarDocument) {
  if (received) return ['avto.doc_received', 'check-circle', TINT.green.fg] as const;
  if (required_for_sale) return ['avto.doc_waiting', 'circle-outline', TINT.orange.fg] as const;
  return ['avto.doc_after_sale', 'circle-outline', colors.textMuted] as const;
}

export function CarPapers({ documents, snap }: { documents: readonly CarDocument[]; snap: Snap }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('avto.documents')} gap={0}>
      {documents.map((paper, i) => {
        const [text, icon, color] = stateOf(paper);
        const name = codeText('avto.doc_', paper.doc_type);
        return (
          <InnerRow
            key={paper.doc_type}
            first={i === 0}
            lead={<Icon name={icon} size={22} color={color} />}
            title={name}
            sub={t(text)}
            right={
              snap && (
                <Square
                  icon="camera-outline"
                  name={`${t('mobile.avto.snap_doc')}: ${name}`}
                  onPress={() => snap(paper.doc_type)}
                />
              )
            }
          />
        );
      })}
    </Panel>
  );
}

export function CarPhotos({ car, snap }: { car: Pick<AvtoVehicle, 'id' | 'files'>; snap: Snap }) {
  const { t } = useTranslation();
  const photos = car.files.filter((file) => file.kind === 'photo');
  return (
    <Panel title={t('avto.tab_photos')}>
      {photos.length === 0 ? (
        <Text style={kit.muted}>{t('avto.no_photos')}</Text>
      ) : (
        <FlatList
          horizontal
          data={photos}
          keyExtractor={(file) => file.id}
          renderItem={({ item }) => <CarPhoto vehicleId={car.id} fileId={item.id} style={s.photo} />}
          ItemSeparatorComponent={() => <View style={s.gap} />}
          initialNumToRender={3}
          windowSize={3}
          showsHorizontalScrollIndicator={false}
        />
      )}
      {snap && <Button look="soft" icon="camera-plus-outline" label={t('avto.add_photos')} onPress={() => snap()} />}
    </Panel>
  );
}

const s = StyleSheet.create({ photo: { width: 136, height: 102, borderRadius: 12 }, gap: { width: 8 } });
