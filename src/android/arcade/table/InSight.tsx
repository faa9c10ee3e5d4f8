import { createContext, type ReactNode, useContext, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

/** Scrolls the page until a view's foot shows. */
export const ShowOnPage = createContext<(view: View | null) => void>(() => {});

interface InSightProps {
  /** Whenever this changes, unless to something falsy, the buttons come into sight. */
  when: unknown;
  children: ReactNode;
}

/** Buttons on a long board, where they would count without being seen. */
export function InSight({ when, children }: InSightProps) {
  const show = useContext(ShowOnPage);
  const view = useRef<View>(null);
  useEffect(() => {
    if (when) show(view.current);
  }, [when, show]);
  return (
    <View ref={view} style={styles.buttons}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ buttons: { gap: 10 } });
