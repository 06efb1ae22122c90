import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { openWhatsApp, telUrl } from '@/core/phone';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { kit } from '@/ui/styles';
import { noteContact } from '../leads';

type Props = {
  lead: string;
  phone: string;
  /** Once the history has it. */
  onNoted: () => unknown;
  onFailed?: (e: unknown) => void;
};

/** Calls or writes to a lead, and notes it in the history. The other app opens without waiting for that. */
export function ContactButtons({ lead, phone, onNoted, onFailed = () => {} }: Props) {
  const { t } = useTranslation();
  const note = (kind: string, message: string) => void noteContact(lead, kind, message).then(onNoted, onFailed);
  const call = () => {
    note('call', t('salesA.call'));
    openLink(telUrl(phone));
  };
  const write = () => {
    note('whatsapp', 'WhatsApp');
    openWhatsApp(phone);
  };
  return (
    <View style={kit.row}>
      <Button leads size="s" look="soft" icon="phone" label={t('salesA.call')} onPress={call} style={kit.fill} />
      <Button
        leads
        size="s"
        look="soft"
        tone="green"
        icon="whatsapp"
        label="WhatsApp"
        onPress={write}
        style={kit.fill}
      />
    </View>
  );
}
