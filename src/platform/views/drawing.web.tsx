/** As a picture, the text cannot bring anything but shapes into the page. */
export const Drawing = ({ xml, size }: { xml: string; size: number }) => (
  <img
    alt=""
    draggable={false}
    src={`data:image/svg+xml,${encodeURIComponent(xml)}`}
    style={{ display: 'block', width: size, height: size }}
  />
);
