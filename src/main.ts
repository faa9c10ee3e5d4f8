import 'expo-router/entry';
// The browser fetches a screen when it opens. These two come with the app: a screen that arrives late is held back
// for another 300 ms by React, and drawn in small steps.
import './routes/_layout';
import './routes/index';
import { fetchLaterScriptsOnDemand } from './platform/system/laterScripts';

fetchLaterScriptsOnDemand();
