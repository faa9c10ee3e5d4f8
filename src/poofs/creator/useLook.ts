import { useEffect, useState } from 'react';
import { useLatest } from '@/core/latest';
import { useCopy } from '@/design/copy';
import { poofFilters, renderPoofFilterPreviews, renderPoofPhoto } from './looks';

/** The look of one photo, from its choice until it stands on the screen. `tell` takes the editor's notice. */
export function useLook(photo: string, tell: (notice: string | null) => void) {
  const { copy } = useCopy();
  const [index, setIndex] = useState(0);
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
    let wanted = true;
    renderPoofPhoto(photo, index).then(
      (rendered) => wanted && setShown({ image: rendered, index }),
      () => wanted && showOriginal(),
    );
    return () => {
      wanted = false;
    };
  }, [photo, index, showOriginal]);

  useEffect(() => {
    if (stripShown) renderPoofFilterPreviews(photo).then(setPreviews, () => {});
  }, [photo, stripShown]);

  function choose(chosen: number) {
    tell(null);
    setStripShown(true);
    setIndex((chosen + poofFilters.length) % poofFilters.length);
  }

  return {
    index,
    image,
    previews,
    stripShown,
    /** What would be captured now is the photo in the chosen look. */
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
