/** The widths at which the server makes a photo smaller. */
export const IMAGE_WIDTHS = [96, 192, 384, 768, 1280];
