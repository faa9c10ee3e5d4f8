/*
 * Draws a token as a coloured tile with an icon, under a dark veil that fades in when the token is
 * dim. The sizes of icon and corners follow from the one size given.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Glide } from '@/platform/motion/animated';
import { useMotion } from '../../ui';
import { TOKEN_KINDS } from './rules';

export interface TokenProps {
  kind: number;
  size: number;
  dim?: boolean;
}

export function Token({ kind, size, dim = false }: TokenProps) {
  const { slide } = useMotion();
  const { icon, color } = TOKEN_KINDS[kind];
  // Shared by the face and the veil, so that their corners match: a size of 30 gives a radius of
  // 9.
  const shape = { width: size, height: size, borderRadius: 0.3 * size };
  return (
    <View>
      <View style={[styles.face, shape, { backgroundColor: color }]}>
        <Icon name={icon} size={0.58 * size} color="#FFFFFF" />
      </View>
      <Glide to={{ opacity: dim ? 1 : 0 }} duration={slide?.duration ?? 0} style={[styles.veil, shape]} />
    </View>
  );
}

const styles = StyleSheet.create({
  face: { alignItems: 'center', justifyContent: 'center', borderWidth: 1.5, borderColor: '#FFFFFF' },
  veil: { position: 'absolute', backgroundColor: 'rgba(0,0,0,0.42)' },
});
