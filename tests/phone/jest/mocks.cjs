// The preset asks a stack trace which package wants a native module, for the mock that the package may bring, and reads
// all files of the trace for it. Here the trace consists of those mocks.
const { existsSync, readdirSync } = require('node:fs');
const { join, parse } = require('node:path');

const packages = join(__dirname, '../../../node_modules');
const mocks = readdirSync(packages)
  .filter((name) => name.startsWith('expo-'))
  .map((name) => join(packages, name, 'mocks'))
  .filter(existsSync)
  .flatMap((folder) => readdirSync(folder).map((file) => join(folder, parse(file).name)));

module.exports = { getSync: () => mocks.map((fileName) => ({ fileName })) };
