import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { accountScope } from '@/core/account';
import { useLatest } from '@/core/latest';
import { mediaUrl } from '@/core/mediaUrls';
import { PhotoViewer } from '@/media/PhotoViewer';
import { send } from '@/platform/network/http';
import { useMissing } from '@/platform/pictures/missing';
import { Picture } from '@/platform/pictures/picture';
import { dataUrl } from '@/platform/storage/dataUrl';
import { Tap } from '@/platform/touch/tap';

const PRIVATE_PHOTOS = '/api/mobile/posts/';
const USUAL_ASPECT = 4 / 3;

/** The picture as text, so that neither a disk nor an image cache ever holds it. */
async function loadPhoto(path: string, owner: string, signal: AbortSignal): Promise<string | null> {
  const url = mediaUrl(path);
  if (!url || !path.startsWith(PRIVATE_PHOTOS)) return null;
  const answer = await send(url, { signal });
  if (!answer.ok) return null;
  const picture = await dataUrl(await answer.blob());
  return signal.aborted || !accountScope(owner) ? null : picture;
}

export interface ProtectedCommentPhotoProps {
  /** Private path of the server. */
  path: string;
  /** The viewer; nothing is fetched for anybody but the signed-in account. */
  owner: string;
  width?: number;
  maxHeight?: number;
}

/** A photo in a comment. One that cannot be loaded is left away without a word, and comes once it can be. */
export function ProtectedCommentPhoto(props: ProtectedCommentPhotoProps) {
  // Another photo or another reader starts over: nothing of the old one may show through.
  return <CommentPhoto key={`${props.owner} ${props.path}`} {...props} />;
}

function CommentPhoto({ path, owner, width = 180, maxHeight = 178 }: ProtectedCommentPhotoProps) {
  const [picture, setPicture] = useState<string | null>(null);
  const [aspect, setAspect] = useState(USUAL_ASPECT);
  const [open, setOpen] = useState(false);
  const [isMissing, onMissing] = useMissing(path);
  const miss = useLatest(onMissing);

  useEffect(() => {
    const scope = accountScope(owner);
    if (!scope || isMissing) return;
    let wanted = true;
    loadPhoto(path, owner, scope.signal)
      .catch(() => null)
      .then((loaded) => {
        if (!wanted) return;
        if (loaded) setPicture(loaded);
        else miss();
      });
    return () => {
      wanted = false;
    };
  }, [path, owner, isMissing, miss]);

  if (!picture) return null;
  return (
    <>
      <Tap role="button" label="Open comment photo" onPress={() => setOpen(true)} style={styles.photo}>
        <Picture
          uri={picture}
          fit="contain"
          uncached
          onLoad={(w, h) => {
            if (w > 0 && h > 0) setAspect(w / h);
          }}
          style={{ width, height: Math.min(maxHeight, width / aspect) }}
        />
      </Tap>
      {open && <PhotoViewer photos={[picture]} initial={0} privatePhoto close={() => setOpen(false)} />}
    </>
  );
}

const styles = StyleSheet.create({
  photo: { alignSelf: 'flex-start', borderRadius: 8, overflow: 'hidden' },
});
