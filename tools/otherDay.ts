// `TZ=Pacific/Kiritimati TEST_NOW=2027-12-31T23:59 npx vitest run` lives through another day, at another place.
const { TEST_NOW } = process.env;

if (TEST_NOW) {
  const RealDate = Date;
  const ahead = RealDate.parse(TEST_NOW) - RealDate.now();
  globalThis.Date = class extends RealDate {
    constructor(...given: [] | [number]) {
      super(...(given.length ? given : ([RealDate.now() + ahead] as [number])));
    }
    static override now = () => RealDate.now() + ahead;
  } as DateConstructor;
}
