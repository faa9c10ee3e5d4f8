/*
 * Builds pictures as SVG strings out of layered shapes. A scene takes its canvas size, works out
 * its anchor points, joins the markup of its shapes and hands it to `svg` together with the
 * definitions of its gradients. The order in the string is the order of painting, so what stands
 * in front comes last. Random details come from generators with fixed seeds, and draws follow the
 * order of the code, so one added early changes what comes after it. SCENES keeps the functions
 * uncalled beside the sizes meant for them.
 */
import { blend, circle, line, oval, path, rect, repeat, ridge, svg } from '../../../server/titles/art/svg';
import { chance } from '../../../server/titles/chance';

/**
 * Takes the canvas size in drawing units and returns the finished markup. Anchor points scale with
 * the size, but many details, such as the boat or the tent, have fixed lengths and stay small on a
 * larger canvas.
 */
type Scene = (width: number, height: number) => string;

// Dunes, sea and mountains are also covers: their skies begin in a middle tone, on which both inks of the wordmark read.
const dunes: Scene = (width, height) => {
  const random = chance(7);
  // `blend` gives a pair: the definition of a gradient and the fill that refers to it. The fill
  // goes to a shape, the definition into the last argument of `svg`; without it the shape would
  // refer to nothing.
  const [sky, skyFill] = blend(['#7c7cbd', '#b96c8f', '#f08a5b', '#ffd08a']);
  const layers = ['#c96a4b', '#a84f43', '#7d3a40', '#4e2a38'];
  // Each dune fades into the colour of the one in front of it. The last has no follower, so
  // `layers[4]` is undefined and the fallback closes the row with the dark tone of the figures.
  const definitions = layers.map((color, index) => blend([color, layers[index + 1] ?? '#2b1a2b']));
  const sun = { x: width * 0.68, y: height * 0.47 };
  return svg(
    width,
    height,
    rect(0, 0, width, height, skyFill) +
      circle(sun.x, sun.y, height * 0.2, '#ffe3a8', 'opacity="0.25"') +
      circle(sun.x, sun.y, height * 0.1, '#fff1cd') +
      definitions
        .map(([, fill], index) =>
          path(ridge(width, height, height * (0.56 + index * 0.11), height * 0.05, random), fill),
        )
        .join('') +
      repeat(3, (index) => {
        // On 1000 × 750 the three start at x 240, 290 and 340, each 3 units higher than the one
        // before. Only this point is absolute; the rest of the path is relative and moves with it.
        const [x, y] = [width * (0.24 + index * 0.05), height * 0.655 - index * 3];
        return path(
          `M${x} ${y} q6 -16 12 -2 q6 -14 11 0 l5 -14 l7 -3 l-1 5 l-5 1 l-3 20 l2 14 h-3 l-3 -12 h-14 l-3 12 h-3 l2 -14z`,
          '#2b1a2b',
        );
      }),
    sky + definitions.map(([definition]) => definition).join(''),
  );
};

const sea: Scene = (width, height) => {
  const random = chance(11);
  const [sky, skyFill] = blend(['#3583bd', '#4d9cc9', '#b5e2e8', '#fff3d6']);
  const [water, waterFill] = blend(['#4fb3bf', '#1f7a8c', '#0c4a5e']);
  // The sky is painted 2 units past this line and the water then covers the overlap, so no gap can
  // show between them. At a height of 750 the sky ends at 377 and the water begins at 375.
  const horizon = height * 0.5;
  const boat = { x: width * 0.36, y: horizon + height * 0.1 };
  return svg(
    width,
    height,
    rect(0, 0, width, horizon + 2, skyFill) +
      circle(width * 0.74, horizon * 0.5, height * 0.07, '#fffbe9') +
      repeat(3, (index) =>
        oval(
          width * (0.2 + index * 0.25),
          horizon * (0.35 + (index % 2) * 0.2),
          width * 0.09,
          height * 0.018,
          '#ffffff',
          'opacity="0.7"',
        ),
      ) +
      rect(0, horizon, width, height - horizon, waterFill) +
      repeat(70, () => {
        // One draw sets the place and the size of a wave together, which gives the water its
        // depth: 0 lies on the horizon, 1 at the foot. At 0.5 on a height of 750 the wave lies at
        // y 562.5, is 47 long and has a stroke of 2.
        const depth = random();
        const y = horizon + depth * (height - horizon);
        const length = 12 + depth * 70;
        const x = random() * width;
        return line(
          `M${x} ${y} q${length / 2} ${-3 - depth * 5} ${length} 0`,
          '#ffffff',
          1 + depth * 2,
          `opacity="${0.12 + random() * 0.3}"`,
        );
      }) +
      path(`M${boat.x - 70} ${boat.y} q70 26 140 -4 l-14 26 q-56 12 -110 0z`, '#5d3a2e') +
      path(
        `M${boat.x} ${boat.y - 6} L${boat.x - 4} ${boat.y - 130} Q${boat.x + 82} ${boat.y - 70} ${boat.x + 62} ${boat.y - 14}z`,
        '#fff6e4',
      ) +
      line(`M${boat.x - 4} ${boat.y + 2} V${boat.y - 134}`, '#4a2c23', 4),
    sky + water,
  );
};

const city: Scene = (width, height) => {
  const random = chance(23);
  const [sky, skyFill] = blend(['#0c1030', '#232a5c', '#6a4a8c', '#e58a8a']);
  const ground = height * 0.82;
  // One line of houses standing on `ground`, each as wide as its share of the canvas. `tallest` is
  // the random part of the height, on top of a fixed 0.12: with 0.42 and a canvas 1000 high,
  // houses measure from 120 to 540.
  const row = (count: number, color: string, tallest: number, lit: string) =>
    repeat(count, (index) => {
      const wide = width / count;
      const tall = height * (0.12 + random() * tallest);
      const x = index * wide;
      // Dividing by 16 and 13 while stepping by 15 and 12 keeps the windows inside the wall. A
      // house 160 high gets 10 floors, the lowest ending 10 above the ground; one 61.5 wide gets 4
      // columns, ending at 46. A lit window takes a second draw for its opacity, so changing the
      // threshold also changes the houses that follow.
      const windows = repeat(Math.floor(tall / 16), (floor) =>
        repeat(Math.floor(wide / 13), (column) =>
          random() > 0.55
            ? rect(
                x + 5 + column * 12,
                ground - tall + 8 + floor * 15,
                5,
                7,
                lit,
                `opacity="${0.5 + random() * 0.5}"`,
              )
            : '',
        ),
      );
      // The windows are worked out first but joined after the wall, which would otherwise cover
      // them. The 2 units taken off the width leave a slit between neighbours.
      return rect(x, ground - tall, wide - 2, tall, color) + windows;
    });
  // The moon is a crescent because a second disc, in a colour near that of the upper sky, covers
  // part of the first. Changing the sky means matching that disc again. The row of 13 houses comes
  // before the row of 9, which therefore stands in front.
  return svg(
    width,
    height,
    rect(0, 0, width, height, skyFill) +
      repeat(60, () =>
        circle(random() * width, random() * height * 0.45, random() * 1.6, '#ffffff', 'opacity="0.8"'),
      ) +
      circle(width * 0.8, height * 0.18, height * 0.06, '#fdf3d0') +
      circle(width * 0.8 + height * 0.025, height * 0.168, height * 0.052, '#161b42') +
      row(13, '#2e3264', 0.42, '#ffcf86') +
      row(9, '#171a3b', 0.3, '#ffe2ae') +
      rect(0, ground, width, height - ground, '#0e1129') +
      repeat(40, () =>
        rect(
          random() * width,
          ground + random() * (height - ground),
          3,
          10 + random() * 26,
          '#ffc987',
          'opacity="0.25" rx="1.5"',
        ),
      ),
    sky,
  );
};

const coffee: Scene = (width, height) => {
  const random = chance(31);
  const [wood, woodFill] = blend(['#c79a6b', '#a9774a']);
  const [brew, brewFill] = blend(['#8a5a33', '#3f2213'], 'radial');
  // The cup's centre and radius. Taking the shorter side keeps the cup in proportion on an upright
  // canvas too; here it gives 202.5, and saucer, rim and handle are multiples of it.
  const [x, y, size] = [width * 0.42, height * 0.5, Math.min(width, height) * 0.27];
  // Both ovals turn about the centre of the date, not each about its own, so the highlight keeps
  // its place on the skin at any angle.
  const date = (left: number, top: number, turn: number) =>
    oval(left, top, 34, 19, '#5b2d1a', `transform="rotate(${turn} ${left} ${top})"`) +
    oval(left - 6, top - 6, 14, 4, '#a0623c', `transform="rotate(${turn} ${left} ${top})" opacity="0.7"`);
  // The plate has fixed radii while the saucer scales. On 1000 × 750 their centres are about 391
  // apart and their radii add up to about 379, so there is little room to enlarge either.
  const plate = { x: width * 0.79, y: height * 0.33 };
  return svg(
    width,
    height,
    rect(0, 0, width, height, woodFill) +
      repeat(6, (index) => rect(0, (height / 6) * index, width, 3, '#7c5230', 'opacity="0.6"')) +
      repeat(50, () => {
        const top = random() * height;
        const left = random() * width;
        return line(
          `M${left} ${top} q60 ${random() * 8 - 4} ${80 + random() * 160} 0`,
          '#8b5d37',
          1.4,
          'opacity="0.35"',
        );
      }) +
      circle(x + 12, y + 18, size * 1.32, '#4a2c16', 'opacity="0.25"') +
      circle(x, y, size * 1.3, '#f6efe2') +
      circle(x, y, size * 1.12, '#eadfcb') +
      line(`M${x + size * 0.6} ${y + size * 0.6} l${size * 0.52} ${size * 0.52}`, '#ffffff', size * 0.2) +
      circle(x, y, size, '#ffffff') +
      circle(x, y, size * 0.87, brewFill) +
      line(
        `M${x - size * 0.4} ${y - size * 0.1} q${size * 0.2} ${-size * 0.5} ${size * 0.4} 0 q${size * 0.2} ${-size * 0.5} ${size * 0.4} 0 q0 ${size * 0.35} ${-size * 0.4} ${size * 0.55} q${-size * 0.4} ${-size * 0.2} ${-size * 0.4} ${-size * 0.55}`,
        '#e3b98a',
        9,
        'opacity="0.9"',
      ) +
      circle(plate.x + 8, plate.y + 12, 118, '#4a2c16', 'opacity="0.25"') +
      circle(plate.x, plate.y, 116, '#2f6f73') +
      circle(plate.x, plate.y, 92, '#3d8a8c') +
      date(plate.x - 30, plate.y - 22, 20) +
      date(plate.x + 30, plate.y - 12, -30) +
      date(plate.x - 8, plate.y + 30, 75),
    wood + brew,
  );
};

const mountains: Scene = (width, height) => {
  const random = chance(43);
  // The last colour is given twice, so the sky keeps one tone between its last two stops.
  const [sky, skyFill] = blend(['#547fb8', '#8ea3c9', '#f4d9cf', '#fbe9d2', '#fbe9d2']);
  const colors = ['#9fb4cb', '#7e97b5', '#5b7797', '#3b5876', '#1f3a52'];
  // The outline of one range, closed along the foot of the canvas. `level` is the lowest a point
  // can lie and `tall` the most it can rise above that.
  const peaks = (level: number, tall: number) => {
    // Starting at the very edge matters: the first peak is shifted right by up to 30 and would
    // leave a gap on the left.
    let d = `M0 ${level}`;
    for (let x = 0; x <= width; x += width / 9) d += ` L${x + random() * 30} ${level - random() * tall}`;
    return `${d} L${width} ${height} L0 ${height}Z`;
  };
  return svg(
    width,
    height,
    rect(0, 0, width, height, skyFill) +
      circle(width * 0.28, height * 0.26, height * 0.07, '#fff7e6') +
      colors
        .map(
          (color, index) =>
            path(peaks(height * (0.5 + index * 0.12), height * (0.22 - index * 0.02)), color) +
            rect(0, height * (0.54 + index * 0.12), width, height * 0.05, '#ffffff', 'opacity="0.12"'),
        )
        .join('') +
      repeat(24, (index) => {
        // Each tree keeps to its own stretch, 41.7 wide on this canvas, and moves within it by
        // less than 20. Neighbours may overlap, but their tips stay more than 21 apart.
        const x = (width / 24) * index + random() * 20;
        const tall = 50 + random() * 60;
        return path(`M${x} ${height} l14 ${-tall} l14 ${tall}z`, '#0f2536');
      }),
    sky,
  );
};

const camp: Scene = (width, height) => {
  const random = chance(59);
  const [sky, skyFill] = blend(['#050a1f', '#12224a', '#29457a', '#6d6a94']);
  const [glow, glowFill] = blend(['#ffe9a8', '#ff9d4d'], 'linear');
  const ground = height * 0.78;
  // The foot lies 24 below the level given to the front ridge, so the tent stands on the dark
  // slope and not on its uneven edge.
  const tent = { x: width * 0.42, y: ground + 24 };
  return svg(
    width,
    height,
    rect(0, 0, width, height, skyFill) +
      repeat(190, () => {
        // The band of stars climbs from left to right: on a height of 750 its middle lies at y 435
        // where `along` is 0 and at 60 where it is 1.
        const along = random();
        // Two draws added together fall near their middle more often than near their ends, so the
        // stars crowd along the band and thin out to 195 on either side. Those that land low are
        // covered by the hills painted later.
        const spread = (random() + random() - 1) * height * 0.26;
        return circle(
          width * along,
          height * (0.58 - along * 0.5) + spread,
          random() * 1.9,
          '#ffffff',
          `opacity="${0.3 + random() * 0.7}"`,
        );
      }) +
      path(ridge(width, height, height * 0.72, height * 0.03, random), '#101a36') +
      oval(tent.x, tent.y + 4, 260, 34, '#ffb45e', 'opacity="0.25"') +
      path(ridge(width, height, ground, height * 0.02, random), '#0a1024') +
      path(`M${tent.x - 150} ${tent.y} L${tent.x} ${tent.y - 150} L${tent.x + 150} ${tent.y}z`, glowFill) +
      path(
        `M${tent.x} ${tent.y - 150} L${tent.x + 150} ${tent.y} L${tent.x + 190} ${tent.y - 14} L${tent.x + 30} ${tent.y - 152}z`,
        '#b5562f',
      ) +
      path(`M${tent.x - 34} ${tent.y} L${tent.x} ${tent.y - 104} L${tent.x + 34} ${tent.y}z`, '#7a2f22') +
      path(`M${width * 0.74} ${ground + 26} q12 -58 22 -16 q10 -34 14 -2 q10 -8 6 18z`, '#ffb347') +
      line(`M${width * 0.72} ${ground + 30} l64 10 M${width * 0.78} ${ground + 30} l-52 12`, '#3b2418', 8),
    sky + glow,
  );
};

const rain: Scene = (width, height) => {
  const random = chance(67);
  const [glass, glassFill] = blend(['#223247', '#34506b', '#1d2b3d']);
  const lights = ['#ffb703', '#fb8500', '#8ecae6', '#ef476f', '#ffd6a5', '#90be6d'];
  return svg(
    width,
    height,
    rect(0, 0, width, height, glassFill) +
      repeat(34, () => {
        // With draws from 0 up to but not including 1 the index stays within the list: 0.5 gives
        // 3, the fourth of the six colours. The blur named in the filter is defined beside the
        // gradient at the end of this scene, under the same id.
        const color = lights[Math.floor(random() * lights.length)];
        return circle(
          random() * width,
          height * (0.25 + random() * 0.6),
          18 + random() * 46,
          color,
          `opacity="${0.18 + random() * 0.4}" filter="url(#soft)"`,
        );
      }) +
      repeat(150, () => {
        // The bright spot is placed and sized from the drop itself, so it stays at the upper left
        // of drops of any size. A size of 4 puts it 1.2 left and 1.6 up, with a radius of 1.2.
        const size = 1.5 + random() * 5;
        const [x, y] = [random() * width, random() * height];
        return (
          oval(x, y, size, size * 1.3, '#cfe6f5', 'opacity="0.55"') +
          circle(x - size * 0.3, y - size * 0.4, size * 0.3, '#ffffff')
        );
      }) +
      repeat(16, () => {
        // Starting in the upper 0.7 keeps the trails off the bar at the foot: on 800 the lowest
        // begins at 560 and runs at most 180, ending above 770.
        const [x, y] = [random() * width, random() * height * 0.7];
        return line(`M${x} ${y} q4 40 0 ${60 + random() * 120}`, '#dcecf7', 3, 'opacity="0.3"');
      }) +
      rect(width / 2 - 9, 0, 18, height, '#141c28') +
      rect(0, height - 30, width, 30, '#141c28'),
    `${glass}<filter id="soft"><feGaussianBlur stdDeviation="5"/></filter>`,
  );
};

const windowCat: Scene = (width, height) => {
  const [sky, skyFill] = blend(['#5b6ea8', '#e48f8f', '#ffd3a1']);
  const sill = height * 0.8;
  const cat = { x: width * 0.56, y: sill };
  // The dark frame fills the canvas and the sky is laid over it as the opening. The hill is drawn
  // only as wide as that opening, 672 of 800, and then moved right by 64, so it begins and ends at
  // the frame.
  return svg(
    width,
    height,
    rect(0, 0, width, height, '#3b2b3a') +
      rect(width * 0.08, height * 0.06, width * 0.84, sill - height * 0.06, skyFill) +
      circle(width * 0.3, height * 0.5, height * 0.09, '#fff0cf') +
      path(
        ridge(width * 0.84, sill, height * 0.7, 14, chance(5)),
        '#6c4a6a',
        `transform="translate(${width * 0.08} 0)"`,
      ) +
      rect(width * 0.49, height * 0.06, 14, sill - height * 0.06, '#3b2b3a') +
      rect(0, sill, width, height - sill, '#5a4154') +
      rect(0, sill, width, 10, '#7b5b70') +
      path(
        `M${cat.x - 62} ${cat.y} q-12 -92 34 -118 q-10 -26 -4 -62 l24 20 h28 l24 -20 q8 36 -6 62 q46 32 36 118z`,
        '#1f1722',
      ) +
      line(`M${cat.x + 66} ${cat.y - 8} q70 -4 62 -58 q-4 -22 -22 -16`, '#1f1722', 17) +
      rect(width * 0.17, sill - 62, 62, 62, '#c46b4a', 'rx="6"') +
      repeat(7, (index) =>
        path(
          `M${width * 0.17 + 31} ${sill - 60} q${(index - 3) * 16} -60 ${(index - 3) * 24} -${96 - Math.abs(index - 3) * 16} q${(3 - index) * 3} 50 ${(3 - index) * 20} 96z`,
          '#48795a',
        ),
      ),
    sky,
  );
};

const beach: Scene = (width, height) => {
  const random = chance(83);
  const [water, waterFill] = blend(['#0d7c8f', '#39b3b1', '#9fe0d2']);
  // The shadow comes first and off centre, so the canopy covers most of it. Eight is even, which
  // lets the two colours alternate all the way round, the last slice differing from the first.
  const umbrella = (x: number, y: number, colors: [string, string]) =>
    oval(x + 16, y + 22, 60, 54, '#b08c5d', 'opacity="0.4"') +
    repeat(8, (index) => {
      const [from, to] = [index, index + 1].map((part) => (part / 8) * 2 * Math.PI);
      // A point on the rim. The radius 58 must equal the one in the arc below, or the slices would
      // no longer form a circle. Slice 0 runs from 58 right of the centre to about 41 right and 41
      // down.
      const at = (angle: number) => `${x + Math.cos(angle) * 58} ${y + Math.sin(angle) * 58}`;
      return path(`M${x} ${y} L${at(from)} A58 58 0 0 1 ${at(to)}z`, colors[index % 2]);
    });
  // Each of the three shorelines starts a new generator with the same seed, so they share one
  // outline, 20 units apart on this canvas, and the foam follows the sand. Sharing `random` would
  // give each its own shape.
  return svg(
    width,
    height,
    rect(0, 0, width, height, waterFill) +
      path(ridge(width, height, height * 0.45, 30, chance(8)), '#ffffff', 'opacity="0.45"') +
      path(ridge(width, height, height * 0.48, 30, chance(8)), '#ffffff', 'opacity="0.8"') +
      path(ridge(width, height, height * 0.51, 30, chance(8)), '#ecd3a4') +
      repeat(160, () =>
        circle(random() * width, height * (0.6 + random() * 0.4), 1.6, '#c9a875', 'opacity="0.6"'),
      ) +
      umbrella(width * 0.24, height * 0.76, ['#ef476f', '#fff4e0']) +
      umbrella(width * 0.57, height * 0.7, ['#118ab2', '#fff4e0']) +
      umbrella(width * 0.84, height * 0.82, ['#ffb703', '#fff4e0']) +
      rect(width * 0.36, height * 0.8, 40, 92, '#3d8a8c', 'rx="6" transform="rotate(-8)"'),
    water,
  );
};

const balcony: Scene = (width, height) => {
  const random = chance(97);
  const [wall, wallFill] = blend(['#f7e2c4', '#f2c9a1']);
  // Leaves first, then the pot, whose rim lies 4 above their base and hides it.
  const pot = (x: number, y: number, size: number, color: string, leaf: string) =>
    repeat(11, (index) => {
      // Runs from -5 to 5 steps, so the leaves fan out evenly to both sides. For a size of 110 a
      // step is 17.6, and the outermost tips reach 176 to the side.
      const lean = (index - 5) * size * 0.16;
      const tall = size * (1.1 + random() * 0.7);
      // The way back ends 8 to the right of the start, and its curve is pushed out by 14. These
      // fixed amounts give width even to the middle leaf, whose lean is 0.
      return path(
        `M${x} ${y} q${lean} ${-tall * 0.6} ${lean * 2} ${-tall} q${-lean * 0.2 + 14} ${tall * 0.5} ${-lean * 2 + 8} ${tall}z`,
        leaf,
        `opacity="${0.75 + random() * 0.25}"`,
      );
    }) +
    path(
      `M${x - size * 0.45} ${y - 4} h${size * 0.9} l${-size * 0.12} ${size * 0.7} h${-size * 0.66}z`,
      color,
    );
  const floor = height * 0.86;
  // The arch is a half circle with a radius of 0.16 of the width, and the line down its middle
  // starts at 0.2 of the height. On a square canvas of 800 both tops meet at 160; on other
  // proportions they would part.
  return svg(
    width,
    height,
    rect(0, 0, width, height, wallFill) +
      path(
        `M${width * 0.12} ${floor} V${height * 0.36} a${width * 0.16} ${width * 0.16} 0 0 1 ${width * 0.32} 0 V${floor}z`,
        '#2e6f6a',
      ) +
      path(`M${width * 0.28} ${floor} V${height * 0.2}`, 'none', 'stroke="#23544f" stroke-width="6"') +
      path(`M${width * 0.5} 0 L${width} 0 L${width} ${height * 0.9} z`, '#fff4dc', 'opacity="0.45"') +
      rect(0, floor, width, height - floor, '#b5714c') +
      repeat(12, (index) => rect((width / 12) * index, floor, 2, height - floor, '#8f5437')) +
      pot(width * 0.58, floor + 8, 110, '#d9654a', '#3f7d4e') +
      pot(width * 0.76, floor + 22, 84, '#3d6f8e', '#5a9a57') +
      pot(width * 0.91, floor + 4, 130, '#e0a13c', '#2f6645'),
    wall,
  );
};

/**
 * The sizes stand in the order in which a scene takes its arguments. Fixed lengths and fine fits
 * in the drawings were worked out on these canvases, so look at the picture again after changing
 * one.
 */
export const SCENES: Record<string, [scene: Scene, width: number, height: number]> = {
  dunes: [dunes, 1000, 750],
  sea: [sea, 1000, 750],
  city: [city, 800, 1000],
  coffee: [coffee, 1000, 750],
  mountains: [mountains, 1000, 667],
  camp: [camp, 1000, 750],
  rain: [rain, 800, 800],
  cat: [windowCat, 800, 1000],
  beach: [beach, 1000, 667],
  balcony: [balcony, 800, 800],
};
