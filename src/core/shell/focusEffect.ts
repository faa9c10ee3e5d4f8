/** The router's own hook waits for the router by a state in each caller, so every screen would be drawn twice. */
export { useFocusEffect } from 'expo-router/build/react-navigation/native';
