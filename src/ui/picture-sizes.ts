/** How large a picture becomes that has to fit into a box or to cover it. Its proportions stay. */

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** Width and height alone. A bitmap has them from its class, so a copy by spreading would lack them. */
export function sizeOf({ width, height }: Size): Size {
  return { width, height };
}

export function fits(picture: Size, box: Size): boolean {
  return picture.width <= box.width && picture.height <= box.height;
}

/** Smaller, until both sides are within the box; what fits already stays as it is. */
export function shrunk(picture: Size, box: Size): Size {
  if (fits(picture, box)) return picture;
  return isWider(picture, box) ? atWidth(picture, box.width) : atHeight(picture, box.height);
}

/** Larger or smaller, until one side has its limit and the other reaches at least as far. */
export function covering(picture: Size, box: Size): Size {
  return isWider(picture, box) ? atHeight(picture, box.height) : atWidth(picture, box.width);
}

function isWider(picture: Size, box: Size): boolean {
  return picture.width * box.height > box.width * picture.height;
}

function atWidth({ width, height }: Size, limit: number): Size {
  return { width: limit, height: (height * limit) / width };
}

function atHeight({ width, height }: Size, limit: number): Size {
  return { width: (width * limit) / height, height: limit };
}
