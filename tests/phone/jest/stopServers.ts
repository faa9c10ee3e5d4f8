/*
 * Closes the servers that the global setup left in the array both modules share.
 */
import { servers } from './startServers';

export default () => Promise.all(servers.map((server) => server.close()));
