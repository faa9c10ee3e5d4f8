/** On the phone events come from the device alone. */
export function hearTests<Detail>(_name: string, _listener: (event: Detail) => void): () => void {
  return () => {};
}
