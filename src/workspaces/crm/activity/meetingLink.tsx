import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { openLink } from '@/platform/links';
import { tell } from '@/ui/dialog';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';

/** People write "meet.example.com/7" as well. */
const addressOf = (link: string) => (/^[a-z][\w+.-]*:\/\//i.test(link) ? link : `https://${link}`);

/** Where an online meeting takes place. */
export function MeetingLink({ link }: { link: string }) {
  const { t } = useTranslation();
  const open = async () => {
    if (!(await openLink(addressOf(link.trim())))) tell(t('mobile.crm.link_failed'), link);
  };
  return (
    <Tap role="link" onPress={open}>
      <Text style={kit.link} numberOfLines={1}>
        {link}
      </Text>
    </Tap>
  );
}
