// Two phones without any network between them. The host offers itself under the table's code.
import * as Nearby from 'expo-nearby-connections';
// biome-ignore lint/correctness/useReactNativePlatformComponents: the phone is always an Android one
import { type Permission, PermissionsAndroid, Platform } from 'react-native';
import { onActiveChange } from '../system/appState';
import { emit } from './events';

/** A connection that fails raises no event. */
const CONNECTING_MS = 20_000;
/** Timers run for twenty seconds after the app was left. */
const AWAY_MS = 15_000;
const NO_BLUETOOTH = 'Allow Bluetooth to play nearby.';
const NO_LOCATION = 'Allow the precise location to play nearby. Android finds the other phone by it.';
const NO_SERVICE = 'This phone lacks the Google Play services that nearby play needs.';
const NOT_REACHED = 'Could not reach the other phone. Keep both close, with Bluetooth and Wi-Fi on.';
const ONE_TO_ONE = Nearby.Strategy.P2P_POINT_TO_POINT;

let peerId: string | undefined;
let subscriptions: Nearby.Unsubscribe[] = [];
let connecting: ReturnType<typeof setTimeout> | undefined;
let endWatch = () => {};

/** The service names its failures by numbers. */
const report = () => emit('nearby', { type: 'error', data: NOT_REACHED });

async function ask(wanted: Permission[]): Promise<boolean> {
  const answers = await PermissionsAndroid.requestMultiple(wanted);
  return wanted.every((permission) => answers[permission] === PermissionsAndroid.RESULTS.GRANTED);
}

async function askForLocation(): Promise<void> {
  const { ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION } = PermissionsAndroid.PERMISSIONS;
  if (!(await ask([ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION]))) throw new Error(NO_LOCATION);
}

/** Rejects with a sentence to show when the person refuses. */
export async function askForNearby(): Promise<void> {
  if (!(await Nearby.isPlayServicesAvailable())) throw new Error(NO_SERVICE);
  const level = Number(Platform.Version);
  // Bluetooth had no right of its own before: whoever looked for others needed that to the location.
  if (level < 31) return askForLocation();
  const { BLUETOOTH_SCAN, BLUETOOTH_ADVERTISE, BLUETOOTH_CONNECT, NEARBY_WIFI_DEVICES } =
    PermissionsAndroid.PERMISSIONS;
  const wanted = [BLUETOOTH_SCAN, BLUETOOTH_ADVERTISE, BLUETOOTH_CONNECT];
  if (level >= 33) wanted.push(NEARBY_WIFI_DEVICES);
  if (!(await ask(wanted))) throw new Error(NO_BLUETOOTH);
}

/** The library needs no location by itself. The phone's service says so where it does. */
async function withRights(start: () => Promise<unknown>): Promise<void> {
  try {
    await start();
  } catch (failure) {
    if (!/MISSING_PERMISSION_ACCESS_\w+_LOCATION/.test(String(failure))) {
      throw new Error(NOT_REACHED, { cause: failure });
    }
    await askForLocation();
    await start();
  }
}

/**
 * The phone's service goes on looking for others, or offering this one, for as long as the app's code runs: a phone that was
 * put away over it would be empty by the morning. So it rests until the app is in front again, where both find each other anew.
 */
async function whileInFront(begin: () => Promise<void>): Promise<void> {
  let leaving: ReturnType<typeof setTimeout> | undefined;
  let isBegun = false;
  let rests = false;
  const stopListening = onActiveChange((active) => {
    clearTimeout(leaving);
    if (active && rests) {
      rests = false;
      begin().catch(report);
    }
    if (active) return;
    leaving = setTimeout(() => {
      // It may still wait for a right, and the question for that leaves the app as well.
      if (!isBegun) return;
      rests = true;
      rest().catch(() => {});
      emit('nearby', { type: 'disconnected', data: '' });
    }, AWAY_MS);
  });
  endWatch = () => {
    stopListening();
    clearTimeout(leaving);
  };
  await begin();
  isBegun = true;
}

function followConnection() {
  subscriptions.push(
    Nearby.onConnected((peer) => {
      peerId = peer.peerId;
      emit('nearby', { type: 'connected', data: '' });
    }),
    Nearby.onTextReceived((received) => {
      if (received.peerId === peerId) emit('nearby', { type: 'message', data: received.text });
    }),
    Nearby.onDisconnected((peer) => {
      if (peer.peerId !== peerId) return;
      peerId = undefined;
      emit('nearby', { type: 'disconnected', data: '' });
    }),
  );
}

async function host(code: string): Promise<void> {
  followConnection();
  subscriptions.push(
    Nearby.onInvitationReceived((guest) => {
      const answer = !peerId && guest.name === code ? Nearby.acceptConnection : Nearby.rejectConnection;
      answer(guest.peerId).catch(report);
    }),
  );
  await withRights(() => Nearby.startAdvertise(code, ONE_TO_ONE));
}

async function join(code: string): Promise<void> {
  // A host is found once in a search, so trying again takes a new one.
  const searchAgain = () =>
    Promise.all([Nearby.stopDiscovery(), Nearby.startDiscovery(code, ONE_TO_ONE)]).catch(report);
  followConnection();
  subscriptions.push(
    Nearby.onPeerFound((host) => {
      if (peerId || host.name !== code) return;
      clearTimeout(connecting);
      connecting = setTimeout(searchAgain, CONNECTING_MS);
      Nearby.requestConnection(host.peerId).catch(report);
    }),
    Nearby.onConnected(() => {
      clearTimeout(connecting);
      void Nearby.stopDiscovery();
    }),
    Nearby.onDisconnected(searchAgain),
  );
  await withRights(() => Nearby.startDiscovery(code, ONE_TO_ONE));
}

export const nearbyHost = (code: string): Promise<void> => whileInFront(() => host(code));
export const nearbyJoin = (code: string): Promise<void> => whileInFront(() => join(code));

export async function nearbySend(text: string): Promise<void> {
  if (peerId) await Nearby.sendText(peerId, text);
}

async function rest(): Promise<void> {
  for (const unsubscribe of subscriptions) unsubscribe();
  subscriptions = [];
  peerId = undefined;
  clearTimeout(connecting);
  await Promise.all([Nearby.stopAdvertise(), Nearby.stopDiscovery(), Nearby.disconnect()]);
}

export async function nearbyStop(): Promise<void> {
  endWatch();
  await rest();
}
