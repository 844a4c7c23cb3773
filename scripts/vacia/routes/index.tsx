import { Text } from 'react-native';

export default function Vacia() {
  return <Text>Lista</Text>;
}
