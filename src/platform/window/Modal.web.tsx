// tools/web/libraries.cjs puts this in the place of the web library's own, which only this file still gets.
import { useLayoutEffect, useRef } from 'react';
import { Modal as LibraryModal, type ModalProps } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useCovering } from './covering';

/** As on the phone, the back button is the dialog's while it shows, and nothing behind it can be reached. */
export default function Modal({ onRequestClose, ...props }: ModalProps) {
  const { visible = true } = props;
  const dialog = useRef<HTMLElement>(null);
  useBackButton(() => {
    (onRequestClose as (() => void) | undefined)?.();
    return true;
  }, visible);
  useLayoutEffect(() => {
    // While it fades out, the library would pull the focus back into it from whichever field is tapped.
    const fading = dialog.current?.closest<HTMLElement>('body > * > *');
    if (fading) fading.inert = !visible;
  }, [visible]);
  useCovering(dialog, visible, 'body > *');
  return <LibraryModal {...props} ref={dialog as never} />;
}
