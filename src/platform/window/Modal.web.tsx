// tools/web/libraries.cjs puts this in the place of the web library's own, which only this file still gets.
import { useRef } from 'react';
import { Modal as LibraryModal, type ModalProps } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useCovering } from './covering';

/** As on the phone, the back button is the dialog's while it shows, and nothing behind it can be reached. */
export default function Modal({ onRequestClose, onDismiss, ...props }: ModalProps) {
  const { visible = true } = props;
  const dialog = useRef<HTMLElement>(null);
  useBackButton(() => {
    (onRequestClose as (() => void) | undefined)?.();
    return true;
  }, visible);
  const giveFocusBack = useCovering(dialog, visible, 'body > *');
  const dismissed = () => {
    giveFocusBack();
    onDismiss?.();
  };
  return <LibraryModal {...props} onDismiss={dismissed} ref={dialog as never} />;
}
