export interface Picture {
  /** Red, green, blue and alpha of each point. */
  readonly data: Uint8ClampedArray
  readonly width: number
  readonly height: number
}

/** By which a page is thought to lie askew at most, and at least: the reader copes with less. */
const [mostDegrees, leastDegrees] = [15, 0.5]
/** Enough to tell lines apart, and read quickly. */
const smallSide = 800
/** Between paper and ink, also in the shade. */
const leastContrast = 15

const brightness = (data: Uint8ClampedArray, at: number) =>
  ((data[at] ?? 0) + (data[at + 1] ?? 0) + (data[at + 2] ?? 0)) / 3

/** Where it gets darker or brighter from one row to the next, in a smaller copy: along the lines of a text. */
function findEdges({ data, width, height }: Picture): readonly (readonly [x: number, y: number])[] {
  const step = Math.max(1, Math.ceil(Math.max(width, height) / smallSide))
  const [columns, rows] = [Math.floor(width / step), Math.floor(height / step)]
  const small = new Float32Array(columns * rows)
  for (let y = 0; y < rows * step; y++)
    for (let x = 0; x < columns * step; x++) {
      const at = Math.floor(y / step) * columns + Math.floor(x / step)
      small[at] = (small[at] ?? 0) + brightness(data, (y * width + x) * 4) / step ** 2
    }
  const edges: [number, number][] = []
  for (let at = columns; at < small.length; at++)
    if (Math.abs((small[at] ?? 0) - (small[at - columns] ?? 0)) > leastContrast)
      edges.push([at % columns, Math.floor(at / columns)])
  return edges
}

/** By how many degrees the lines of a page fall to the right. Seen along them, all edges lie in few rows. */
function findSlope(picture: Picture): number {
  const edges = findEdges(picture)
  const order = (degrees: number) => {
    const [sine, cosine] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)]
    const counts = new Uint32Array(smallSide * 4)
    for (const [x, y] of edges) {
      const row = Math.round(y * cosine - x * sine) + smallSide
      counts[row] = (counts[row] ?? 0) + 1
    }
    return counts.reduce((sum, count) => sum + count ** 2, 0)
  }
  const findBest = (middle: number, reach: number, step: number) => {
    let best = { degrees: middle, order: order(middle) }
    for (let degrees = middle - reach; degrees <= middle + reach; degrees += step) {
      const found = order(degrees)
      if (found > best.order) best = { degrees, order: found }
    }
    return best.degrees
  }
  return findBest(findBest(0, mostDegrees, 0.5), 0.4, 0.1)
}

/** The whole picture in grey, turned back by so many degrees, on white. */
export function turnBack({ data, width, height }: Picture, degrees: number): Picture {
  const [sine, cosine] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)]
  const wide = Math.round(width * Math.abs(cosine) + height * Math.abs(sine))
  const high = Math.round(height * Math.abs(cosine) + width * Math.abs(sine))
  const turned = new Uint8ClampedArray(wide * high * 4).fill(255)
  for (let y = 0; y < high; y++)
    for (let x = 0; x < wide; x++) {
      const [right, down] = [x - wide / 2, y - high / 2]
      const fromX = right * cosine - down * sine + width / 2
      const fromY = right * sine + down * cosine + height / 2
      const [left, top] = [Math.floor(fromX), Math.floor(fromY)]
      if (left < 0 || top < 0 || left >= width - 1 || top >= height - 1) continue
      const [partX, partY] = [fromX - left, fromY - top]
      const at = (top * width + left) * 4
      const above = brightness(data, at) * (1 - partX) + brightness(data, at + 4) * partX
      const below = brightness(data, at + width * 4) * (1 - partX) + brightness(data, at + width * 4 + 4) * partX
      turned.fill(above * (1 - partY) + below * partY, (y * wide + x) * 4, (y * wide + x) * 4 + 3)
    }
  return { data: turned, width: wide, height: high }
}

/** Hardly anybody holds a phone straight over a book. The reader loses lines of a page that lies askew, or all of it. */
export function straighten(picture: Picture): Picture {
  const slope = findSlope(picture)
  return Math.abs(slope) < leastDegrees ? picture : turnBack(picture, slope)
}
