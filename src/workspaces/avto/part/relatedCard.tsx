import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ask } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, type Tone } from '@/ui/theme';
import { type AvtoPart, type AvtoPartRow, deletePartLink } from '../parts';
import { kindTone, PartRow } from './partRow';
import type { PartActs } from './stockCard';

const toneOf = ({ relation, part_kind }: AvtoPartRow): Tone =>
  relation === 'replacement' ? 'orange' : relation === 'replaced' ? 'grey' : kindTone(part_kind);

type Props = { part: AvtoPart; record: PartActs; keeps: boolean };

/** What can stand in for the part, and what it replaces. */
export function RelatedParts({ part, record, keeps }: Props) {
  const { t } = useTranslation();
  if (part.related.length === 0 && !keeps) return null;
  const unlink = async ({ id, name, main_number }: AvtoPartRow) => {
    const question = { title: t('mobile.avto2.unlink_q'), message: joined(name, main_number), danger: true };
    if (await ask({ ...question, yes: t('mobile.avto2.unlink') })) {
      await record.act('unlink', () => deletePartLink(part.id, id));
    }
  };
  return (
    <>
      <SectionLabel>{t('partsA.analogues_title')}</SectionLabel>
      {part.related.map((other) => (
        <View key={other.id} style={{ gap: 4 }}>
          <View style={[kit.row, { minHeight: 36 }]}>
            <View style={kit.fill}>
              <Pill label={codeText('partsA.rel_', other.relation ?? 'analogue')} tone={toneOf(other)} />
            </View>
            {keeps && (
              <Tap
                name={`${t('mobile.avto2.unlink')}: ${other.name}`}
                disabled={record.busy !== null}
                onPress={() => unlink(other)}
              >
                <Icon name="link-off" size={22} color={colors.danger} />
              </Tap>
            )}
          </View>
          <PartRow part={{ ...other, relation: null }} sells />
        </View>
      ))}
    </>
  );
}
