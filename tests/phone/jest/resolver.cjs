// With both resolvers Reanimated runs as it is, without a mock.
const native = require('@react-native/jest-preset/jest/resolver');
const worklets = require('react-native-worklets/jest/resolver');

module.exports = (request, options) =>
  native(request, {
    ...options,
    defaultResolver: (name, more) => worklets(name, { ...more, defaultResolver: options.defaultResolver }),
  });
