/** Whether the screen around is the one in front. `expo-router` would bring the phone's global types into the tests. */
export { useIsFocused } from 'expo-router/build/react-navigation/native';
