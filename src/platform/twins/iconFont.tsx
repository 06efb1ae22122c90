import { Text } from 'react-native';

/** An icon without its font, which a real one loads before it shows. */
export default ({ name }: { name: string }) => <Text testID={`icon:${name}`} />;
