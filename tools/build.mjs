// npm run build: all that `npm start` needs, made while the version before still runs.
import { buildServer, buildWeb, installPackages } from './setup.mjs';

installPackages();
buildServer();
// Last, for its pages go by the new server.
buildWeb();
