/** For content that is only looked at, and neither touched nor measured. */
export { Text as PlainText, View as PlainView } from 'react-native';
