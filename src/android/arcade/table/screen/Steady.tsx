import { Component, createRef, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PageScroll } from './usePageScroll';

interface SteadyProps {
  scroll: PageScroll;
  /** What stays: the foot, where a board has its hand, or the top of something that grows downwards. */
  edge: 'top' | 'bottom';
  /** Its foot comes into sight whenever this changes, and when it grows. Nothing leaves it where it is. */
  turn?: 'mine' | 'others';
  children: ReactNode;
}

/** No board is as low as what stands in its place until it has been fetched. */
const LOWEST_BOARD = 130;

/** Stays under the finger while notices and buttons come and go around it. */
export class Steady extends Component<SteadyProps> {
  private view = createRef<View>();

  private place = () => this.view.current?.getBoundingClientRect()[this.props.edge] ?? 0;

  private show = () => {
    if (this.props.turn) this.props.scroll.show(this.view.current);
  };

  // Only a class is asked before the screen changes.
  override getSnapshotBeforeUpdate() {
    const { height = 0 } = this.view.current?.getBoundingClientRect() ?? {};
    return height < LOWEST_BOARD ? null : this.place();
  }

  override componentDidUpdate(before: SteadyProps, _state: unknown, place: number | null) {
    if (place !== null) this.props.scroll.by(this.place() - place);
    if (before.turn !== this.props.turn) this.show();
  }

  override render() {
    return (
      <View ref={this.view} onLayout={this.show} style={styles.column}>
        {this.props.children}
      </View>
    );
  }
}

const styles = StyleSheet.create({ column: { gap: 16 } });
