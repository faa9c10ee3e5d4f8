import { useEffect, useState } from 'react';
import { useLatest } from '@/core/latest';
import { useCopy } from '@/design/copy';
import type { Bitmap } from '@/platform/imaging/imagingTypes';
import { openPoofPhoto, poofFilters, renderPoofFilterPreviews, renderPoofPhoto } from './looks';

/** Holds a photo's pixels while its editor is open. Undefined until they are there, null if they cannot be had. */
function useOpenedPhoto(photo: string): Bitmap | null | undefined {
  const [opened, setOpened] = useState<Bitmap | null>();
  useEffect(() => {
    let wanted = true;
    const opening = openPoofPhoto(photo).catch(() => null);
    opening.then((pixels) => wanted && setOpened(pixels));
    return () => {
      wanted = false;
      setOpened(undefined);
      opening.then((pixels) => pixels?.release());
    };
  }, [photo]);
  return opened;
}

/** The look of one photo, from its choice until it stands on the screen. `tell` takes the editor's notice. */
export function useLook(photo: string, begun: number, tell: (notice: string | null) => void) {
  const { copy } = useCopy();
  const opened = useOpenedPhoto(photo);
  const [index, setIndex] = useState(begun);
  const [shown, setShown] = useState<{ image: string; index: number }>();
  const [loaded, setLoaded] = useState<string>();
  const [stripShown, setStripShown] = useState(false);
  const [previews, setPreviews] = useState<string[]>([]);
  const image = shown?.image ?? photo;

  const showOriginal = useLatest(() => {
    setShown({ image: photo, index });
    tell(
      copy(
        'Could not apply the photo effect. Showing the original.',
        'تعذر تطبيق تأثير الصورة. تظهر الصورة الأصلية.',
      ),
    );
  });

  useEffect(() => {
    if (opened === null) showOriginal();
    if (!opened) return;
    // Drawing holds the thread: the choice is shown first, and one that is overtaken meanwhile is never drawn.
    const timer = setTimeout(() =>
      renderPoofPhoto(opened, index).then((rendered) => setShown({ image: rendered, index }), showOriginal),
    );
    return () => clearTimeout(timer);
  }, [opened, index, showOriginal]);

  useEffect(() => {
    if (opened && stripShown) renderPoofFilterPreviews(opened).then(setPreviews, () => {});
  }, [opened, stripShown]);

  function choose(chosen: number) {
    tell(null);
    setStripShown(true);
    setIndex((chosen + poofFilters.length) % poofFilters.length);
  }

  return {
    index,
    /** The photo's size in pixels, once it is known. */
    size: opened,
    image,
    previews,
    stripShown,
    /** The photo stands on the screen in the chosen look, as a capture needs it. */
    ready: shown?.index === index && loaded === image,
    choose,
    onLoad: () => setLoaded(image),
    onError: () =>
      tell(
        copy(
          'Could not show the photo. Retake it to continue.',
          'تعذر عرض الصورة. التقطها مرة ثانية للمتابعة.',
        ),
      ),
  };
}

export type Look = ReturnType<typeof useLook>;
