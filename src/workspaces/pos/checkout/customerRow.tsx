import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useSaleExtras } from '../cart';
import { nameOf } from './tender';

export function CustomerRow() {
  const { t } = useTranslation();
  const router = useRouter();
  const { customer, setCustomer } = useSaleExtras();
  return (
    <View style={[kit.card, kit.row, { paddingLeft: 14, paddingRight: 6 }]}>
      <Tap onPress={() => router.navigate('/pos/customer')} style={[kit.fill, { paddingVertical: 10 }]}>
        <Text style={kit.muted}>{t('mobile.pos2.customer')}</Text>
        <Text style={kit.title} numberOfLines={2}>
          {nameOf(customer) ?? t('mobile.pos2.walk_in')}
        </Text>
      </Tap>
      {customer ? (
        <Tap name={t('mobile.pos2.walk_in')} onPress={() => setCustomer(null)} style={{ padding: 10 }}>
          <Icon name="close-circle" size={24} color={colors.textMuted} />
        </Tap>
      ) : (
        <Icon name="chevron-right" size={24} color={colors.textMuted} />
      )}
    </View>
  );
}
