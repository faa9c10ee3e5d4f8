// The process in which run.ts has one area measured.
const { default: measure } = await import(`./${process.argv[2]}`);
process.send?.(await measure(), () => process.exit(0));

export {};
