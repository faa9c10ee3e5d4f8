// A page never learns that the screen is being recorded.
export const isRecording = (): boolean => false;

export const onRecording = (_listener: (active: boolean) => void): { remove(): void } => ({ remove() {} });
