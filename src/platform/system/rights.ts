interface Answer {
  granted: boolean;
  canAskAgain: boolean;
}

/** Fails with a sentence to show once the system asks no more: only its own settings help then. */
export async function isGiven(asking: Promise<Answer>, inSettings: string): Promise<boolean> {
  const { granted, canAskAgain } = await asking;
  if (!granted && !canAskAgain) throw new Error(inSettings);
  return granted;
}
