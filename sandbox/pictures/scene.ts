import { type Random, seededRandom } from '../random.ts';
import { activities, type Theme } from '../world/activities.ts';
import { drawFigure, dressGroup, type Figure } from './figures.ts';
import {
  drawForest,
  drawHills,
  drawSky,
  drawWater,
  type Frame,
  fillBelow,
  heightAt,
  rangeLine,
} from './land.ts';
import { type Light, lights } from './light.ts';
import { mixColors, round, verticalGradient } from './svg.ts';

interface Stage {
  random: Random;
  light: Light;
  frame: Frame;
  /** How large a person in the foreground is drawn. */
  scale: number;
  withPeople: boolean;
}

const themes = activities.map(({ theme }) => theme);

/** The theme that a seed begins with ("paddle-7"), else any that shows land. */
export function themeOfSeed(seed: string, random: Random): Theme {
  const named = themes.find((theme) => seed.startsWith(theme));
  return named ?? random.pick(['hiking', 'peak', 'camping', 'paddle', 'citywalk', 'tea', 'stream']);
}

const lightsOfTheme: Partial<Record<Theme, readonly Light['name'][]>> = {
  camping: ['dusk', 'night', 'sunset'],
  tea: ['morning', 'day', 'mist'],
  citywalk: ['morning', 'sunset', 'mist', 'autumn', 'dusk'],
  stream: ['morning', 'day', 'autumn'],
};

export function drawScene(seed: string, frame: Frame, withPeople: boolean): string {
  const random = seededRandom(`scene ${seed}`);
  const theme = themeOfSeed(seed, random);
  const named = lights.find(({ name }) => seed.endsWith(name));
  const suitable = lights.filter(
    ({ name }) => lightsOfTheme[theme]?.includes(name) ?? name !== 'night',
  );
  const scale = Math.min(frame.width / 800, frame.height / 480) * 1.9;
  return scenes[theme]({ random, light: named ?? random.pick(suitable), frame, scale, withPeople });
}

function standOnGround(
  { random, frame, scale, withPeople }: Stage,
  figure: Figure,
  ground: readonly { x: number; y: number }[],
  { from = 0.28, gap = 0.11, count = random.integer(1, 4) } = {},
): string {
  if (!withPeople) return '';
  return dressGroup(random, count)
    .map((clothes, person) => {
      const x = frame.width * (from + person * gap);
      const size = scale * (1 - person * 0.07);
      return drawFigure(figure, random, { x, y: heightAt(ground, x) + 3, size }, clothes);
    })
    .join('');
}

/** Hills, a meadow with a winding path, firs at both sides. */
function drawTrail(stage: Stage, figure: Figure): string {
  const { random, light, frame, scale } = stage;
  const { width, height } = frame;
  const horizon = height * 0.62;
  const ground = rangeLine(random, frame, {
    y: height * 0.8,
    rise: height * 0.07,
    roughness: 0.3,
    steps: 2,
  });
  const path = { x: width * random.between(0.56, 0.7), y: heightAt(ground, width * 0.6) + 4 };
  const bend = width * 0.22;
  const trail = `M${round(path.x - 3)} ${round(path.y)}C${round(path.x + bend)} ${round(path.y + 22)} ${round(path.x - bend * 1.3)} ${round(path.y + 36)} ${round(width * 0.34)} ${height}H${round(width * 0.56)}C${round(path.x - bend * 0.5)} ${round(path.y + 44)} ${round(path.x + bend * 1.5)} ${round(path.y + 24)} ${round(path.x + 4)} ${round(path.y)}z`;
  return [
    drawSky(random, light, frame, horizon),
    drawHills(random, light, frame, {
      from: horizon,
      to: height * 0.84,
      rise: height * 0.36,
      count: 4,
    }),
    `<defs>${verticalGradient('ground', [light.ground, mixColors(light.ground, light.trees, 0.6)])}</defs>`,
    fillBelow(ground, frame, 'url(#ground)'),
    `<path d="${trail}" fill="${mixColors(light.ground, '#FFF3D6', 0.62)}" opacity=".85"/>`,
    drawForest(random, ground, frame, light, { size: height * 0.34, count: 16 }),
    standOnGround(
      stage,
      figure,
      ground.map(({ x, y }) => ({ x, y: y + 16 * scale })),
    ),
  ].join('');
}

/** Sharp peaks with snow on them; whoever got up stands on a rock in front. */
function drawPeaks(stage: Stage): string {
  const { random, light, frame } = stage;
  const { width, height } = frame;
  const horizon = height * 0.8;
  const peaks = rangeLine(random, frame, {
    y: height * 0.74,
    rise: height * 0.48,
    roughness: 0.5,
    steps: 4,
  });
  const snowLine = Array.from({ length: 25 }, (_, index) => ({
    x: ((index + random.between(-0.35, 0.35)) / 24) * (width + 60) - 30,
    y: height * (index % 2 ? random.between(0.42, 0.56) : random.between(0.34, 0.42)),
  }));
  const rock = [
    { x: -20, y: height * 0.66 },
    { x: width * 0.14, y: height * 0.69 },
    { x: width * 0.36, y: height * 0.74 },
    { x: width * 0.47, y: height * 0.86 },
    { x: width * 0.62, y: height * 0.91 },
    { x: width + 20, y: height * 0.97 },
  ];
  const face = mixColors(light.farHills, light.nearHills, 0.5);
  return [
    drawSky(random, light, frame, horizon),
    drawHills(random, light, frame, {
      from: height * 0.6,
      to: horizon,
      rise: height * 0.3,
      count: 1,
      isJagged: true,
    }),
    `<defs>${verticalGradient('face', [face, mixColors(face, light.sky[2], 0.5)])}${verticalGradient('rock', [light.ground, light.trees])}</defs>`,
    fillBelow(peaks, frame, '#fff', { isJagged: true }),
    `<clipPath id="peaks">${fillBelow(peaks, frame, '', { isJagged: true })}</clipPath>`,
    `<g clip-path="url(#peaks)">${fillBelow(snowLine, frame, 'url(#face)', { isJagged: true })}</g>`,
    drawHills(random, light, frame, {
      from: height * 0.84,
      to: height,
      rise: height * 0.13,
      count: 2,
    }),
    fillBelow(rock, frame, 'url(#rock)', { isJagged: true }),
    standOnGround(stage, 'hiker', rock, { from: 0.12, gap: 0.1, count: 2 }),
  ].join('');
}

function drawLake(stage: Stage, foreground: (shore: number) => string): string {
  const { random, light, frame } = stage;
  const { height } = frame;
  const shore = height * 0.58;
  const hills = drawHills(random, light, frame, {
    from: shore * 0.94,
    to: shore,
    rise: height * 0.34,
    count: 4,
  });
  return [
    drawSky(random, light, frame, shore),
    hills,
    drawWater(random, light, frame, shore, hills.replaceAll(/<defs>.*?<\/defs>/g, '')),
    foreground(shore),
  ].join('');
}

function drawPaddlers(stage: Stage): string {
  const { random, frame, scale, withPeople } = stage;
  return drawLake(stage, () => {
    if (!withPeople) return '';
    return [
      [0.68, 0.7, 0.6],
      [0.36, 0.86, 1],
    ]
      .map(([x = 0, y = 0, size = 1]) =>
        drawFigure('paddler', random, {
          x: frame.width * (x + random.between(-0.06, 0.06)),
          y: frame.height * y,
          size: scale * size,
          mirrored: random.chance(0.4),
        }),
      )
      .join('');
  });
}

const pagoda =
  'M-3-150h6l2 18h-10zM-20-128q20-4 20-8 0 4 20 8l-5 5h-30zM-13-123h26v14h-26zM-26-104q26-4 26-9 0 5 26 9l-6 5h-40zM-17-99h34v17h-34zM-32-76q32-5 32-10 0 5 32 10l-7 6h-50zM-21-70h42v20h-42zM-38-43q38-6 38-12 0 6 38 12l-8 7h-60zM-26-36h52V0h-52z';

/** The lake in the city: a pagoda on the far shore, a bridge, willow branches above. */
function drawOldCity(stage: Stage): string {
  const { random, light, frame, scale } = stage;
  const { width, height } = frame;
  return drawLake(stage, (shore) => {
    const x = width * random.between(0.64, 0.8);
    const dark = mixColors(light.nearHills, light.trees, 0.7);
    const size = (height / 480) * 1.05;
    const bank = `<path d="M${round(x - 190 * size)} ${round(shore + 3)}q${round(120 * size)}-${round(36 * size)} ${round(200 * size)}-${round(34 * size)}t${round(230 * size)} ${round(34 * size)}z" fill="${light.nearHills}"/>`;
    const bridge = `<g transform="translate(${round(width * 0.16)} ${round(height * 0.8)})scale(${(scale * 0.85).toFixed(2)})"><path fill="${dark}" d="M-170 12C-110 8-80-48 0-50S110 8 170 12V24H60a60 52 0 0 0-120 0h-110z"/><path d="M-170 2C-110-2-80-58 0-60S110-2 170 2" fill="none" stroke="${dark}" stroke-width="3"/><path d="M-90-24v14M-60-44v14M-30-56v14M0-60v14M30-56v14M60-44v14M90-24v14" stroke="${dark}" stroke-width="3"/></g>`;
    const willow = Array.from({ length: 17 }, (_, branch) => {
      const start = width * (1.02 - branch * 0.021);
      const length = height * random.between(0.2, 0.52) * (1 - branch * 0.035);
      return `M${round(start)}-10q${round(-14 * scale)} ${round(length * 0.5)} ${round(-4 * scale)} ${round(length)}`;
    }).join('');
    const landing = `<path transform="translate(${round(width * 0.16 + 130 * scale)} ${round(height * 0.8 + 22 * scale)})scale(${scale.toFixed(2)})" d="M-40 0Q0-22 60-16T150 0z" fill="${light.ground}"/>`;
    return [
      bank,
      `<path transform="translate(${round(x)} ${round(shore - 26 * size)})scale(${size.toFixed(2)})" d="${pagoda}" fill="${dark}"/>`,
      bridge,
      landing,
      stage.withPeople
        ? drawFigure('hiker', random, {
            x: width * 0.16,
            y: height * 0.8 - 43 * scale,
            size: scale * 0.62,
          })
        : '',
      `<path d="${willow}" fill="none" stroke="${mixColors(light.trees, '#7FE08F', 0.62)}" stroke-width="${round(4.5 * scale)}" stroke-linecap="round" stroke-dasharray="${round(9 * scale)} ${round(5 * scale)}" opacity=".9"/>`,
    ].join('');
  });
}

function drawCamp(stage: Stage): string {
  const { random, light, frame, scale } = stage;
  const { width, height } = frame;
  return drawLake(stage, () => {
    const meadow = rangeLine(random, frame, {
      y: height * 0.84,
      rise: height * 0.05,
      roughness: 0.3,
      steps: 2,
    });
    return [
      fillBelow(meadow, frame, light.ground),
      drawForest(random, meadow, frame, light, { size: height * 0.46, count: 14 }),
      `<circle cx="${round(width * 0.42)}" cy="${round(height * 0.86)}" r="${round(90 * scale)}" fill="url(#glow)" opacity=".55"/>`,
      drawFigure('tents', random, { x: width * 0.42, y: height * 0.9, size: scale * 1.15 }),
      stage.withPeople
        ? drawFigure('hiker', random, {
            x: width * 0.68,
            y: height * 0.92,
            size: scale,
            mirrored: true,
          })
        : '',
    ].join('');
  });
}

/** Rows of tea bushes that follow the slope. */
function drawTeaHills(stage: Stage): string {
  const { random, light, frame } = stage;
  const { width, height } = frame;
  const horizon = height * 0.5;
  const green = mixColors(light.ground, '#3FB56B', 0.5);
  const slopes = [0.56, 0.7].map((top, slope) => {
    const crest = rangeLine(random, frame, {
      y: height * (top + 0.06),
      rise: height * 0.12,
      roughness: 0.3,
      steps: 1,
    });
    const rows = Array.from({ length: 9 }, (_, row) => {
      const drop = height * (0.012 + 0.022 * row + 0.0045 * row * row);
      const color = mixColors(green, row % 2 ? light.trees : '#9BE37F', row % 2 ? 0.35 : 0.25);
      return fillBelow(
        crest.map(({ x, y }) => ({ x, y: y + drop })),
        frame,
        color,
      );
    });
    return fillBelow(crest, frame, mixColors(green, '#C4F0A0', 0.3 - slope * 0.15)) + rows.join('');
  });
  const path = [
    { x: -20, y: height * 0.9 },
    { x: width * 0.5, y: height * 0.94 },
    { x: width + 20, y: height * 0.9 },
  ];
  return [
    drawSky(random, light, frame, horizon),
    drawHills(random, light, frame, {
      from: horizon,
      to: height * 0.66,
      rise: height * 0.3,
      count: 3,
    }),
    ...slopes,
    fillBelow(path, frame, mixColors('#E9D9B0', light.ground, 0.25)),
    standOnGround(
      stage,
      'hiker',
      path.map(({ x, y }) => ({ x, y: y + 14 })),
    ),
  ].join('');
}

/** A road along the water. */
function drawRoad(stage: Stage, figure: Figure): string {
  const { random, light, frame, scale } = stage;
  const { width, height } = frame;
  return drawLake(stage, () => {
    const edge = [
      { x: -20, y: height * 0.78 },
      { x: width * 0.5, y: height * 0.8 },
      { x: width + 20, y: height * 0.76 },
    ];
    const below = (drop: number) => edge.map(({ x, y }) => ({ x, y: y + height * drop }));
    return [
      fillBelow(edge, frame, light.ground),
      drawForest(random, edge, frame, light, { size: height * 0.3, count: 7 }),
      fillBelow(below(0.045), frame, mixColors('#55616B', light.trees, 0.35)),
      `<path d="M0 ${round(height * 0.93)}Q${round(width / 2)} ${round(height * 0.955)} ${width} ${round(height * 0.91)}" fill="none" stroke="#fff" stroke-width="${round(3 * scale)}" stroke-dasharray="${round(26 * scale)} ${round(20 * scale)}" opacity=".7"/>`,
      standOnGround(stage, figure, below(0.1), {
        from: 0.2,
        gap: figure === 'cyclist' ? 0.2 : 0.14,
      }),
    ].join('');
  });
}

function drawCliff(stage: Stage): string {
  const { random, light, frame, scale, withPeople } = stage;
  const { width, height } = frame;
  const horizon = height * 0.78;
  const stone = mixColors('#D9A577', light.nearHills, 0.2);
  const edge = Array.from({ length: 9 }, (_, step) => ({
    x: width * (0.5 + 0.05 * Math.sin(step * 1.7) + random.between(-0.025, 0.025)),
    y: (height * step) / 8,
  }));
  const facets = [0, 0.1, 0.24, 0.38].map((inset, facet) => {
    const line = edge.map(({ x, y }) => {
      const shift = facet ? random.between(-0.05, 0.05) : 0;
      return `${round(x - width * (inset + shift))} ${round(y)}`;
    });
    const color = mixColors(stone, facet % 2 ? '#FFE3BF' : '#7A4A34', facet * 0.09);
    return `<path d="M-20 0L${line.join('L')}L-20 ${height}Z" fill="${color}"/>`;
  });
  const holds = Array.from({ length: 14 }, () => {
    const place = `cx="${round(width * random.between(0.06, 0.46))}" cy="${round(height * random.between(0.06, 0.95))}"`;
    return `<circle ${place} r="${round(4 * scale)}" fill="${random.pick(['#1FFD91', '#FFC83D', '#FF6B57'])}" opacity=".9"/>`;
  });
  return [
    drawSky(random, light, frame, horizon),
    drawHills(random, light, frame, {
      from: height * 0.7,
      to: height,
      rise: height * 0.32,
      count: 4,
    }),
    ...facets,
    ...holds,
    withPeople
      ? drawFigure('climber', random, { x: width * 0.43, y: height * 0.66, size: scale * 1.35 })
      : '',
  ].join('');
}

/** A brook between boulders. */
function drawStream(stage: Stage): string {
  const { random, light, frame, scale } = stage;
  const { width, height } = frame;
  const horizon = height * 0.56;
  const source = width * random.between(0.5, 0.66);
  const ground = rangeLine(random, frame, {
    y: height * 0.66,
    rise: height * 0.06,
    roughness: 0.3,
    steps: 2,
  });
  const top = heightAt(ground, source);
  const water = `M${round(source - 12)} ${round(top)}C${round(source - width * 0.2)} ${round(height * 0.76)} ${round(width * 0.5)} ${round(height * 0.82)} ${round(width * 0.16)} ${height}H${round(width * 0.92)}C${round(width * 0.66)} ${round(height * 0.84)} ${round(source + width * 0.06)} ${round(height * 0.76)} ${round(source + 12)} ${round(top)}z`;
  const boulders = Array.from({ length: 13 }, (_, index) => {
    const nearness = index / 12;
    const size = scale * (9 + nearness * 26) * random.between(0.7, 1.1);
    const y = top + (height * 1.02 - top) * nearness ** 1.1;
    const spread = width * (0.03 + nearness * 0.36);
    const x = source + (width * 0.52 - source) * nearness + (index % 2 ? spread : -spread);
    const color = mixColors('#8FA19B', light.trees, random.between(0.1, 0.45));
    return `<path transform="translate(${round(x)} ${round(y)})scale(${(size / 20).toFixed(2)})" fill="${color}" d="M-24 8Q-28-8-12-14T14-12Q28-6 24 8z"/><path transform="translate(${round(x)} ${round(y)})scale(${(size / 20).toFixed(2)})" fill="#fff" opacity=".22" d="M-20-2Q-18-12-6-13T12-11Q2-6-20-2z"/>`;
  });
  return [
    drawSky(random, light, frame, horizon),
    drawHills(random, light, frame, {
      from: horizon,
      to: height * 0.7,
      rise: height * 0.4,
      count: 4,
    }),
    fillBelow(ground, frame, light.ground),
    drawForest(random, ground, frame, light, { size: height * 0.42, count: 16 }),
    `<defs>${verticalGradient('brook', ['#E6FFF7', '#7FDCD2', '#2FA7A6'])}</defs><path d="${water}" fill="url(#brook)"/>`,
    ...boulders,
    stage.withPeople
      ? drawFigure('hiker', random, { x: width * 0.36, y: height * 0.86, size: scale * 1.1 })
      : '',
  ].join('');
}

/** A court from above its corner, a shuttlecock in the air. */
function drawCourt({ random, frame }: Stage): string {
  const { width, height } = frame;
  const [floor, court] = random.pick([
    ['#0E8F62', '#12B87B'],
    ['#1E6FA8', '#2C8FD0'],
    ['#174B45', '#1F7F68'],
  ] as const);
  const size = Math.max(width / 800, height / 600);
  return `<rect width="${width}" height="${height}" fill="${floor}"/>
<g transform="translate(${width / 2} ${height / 2})scale(${size.toFixed(2)})rotate(${random.integer(-24, -12)})">
<g fill="${court}" stroke="#fff" stroke-width="6"><path d="M-460-220H460V220H-460z"/><path fill="none" d="M-460-180H460M-460 180H460M-130-220V220M130-220V220M-400-220V220M400-220V220M-460 0H-130M130 0H460"/></g>
<path d="M0-250V250" stroke="#fff" stroke-width="12" stroke-dasharray="4 4" opacity=".9"/>
</g>
<g transform="translate(${round(width * 0.34)} ${round(height * 0.62)})scale(${size.toFixed(2)})rotate(38)"><ellipse cx="26" cy="30" rx="92" ry="116" fill="#000" opacity=".16"/><path d="M-7 108h14v150h-14z" fill="#F2F5F3"/><path d="M-10 190h20v92a10 10 0 0 1-20 0z" fill="#222"/><ellipse rx="84" ry="108" fill="#fff" fill-opacity=".16" stroke="#1FFD91" stroke-width="13"/><path d="M-60-70V70M-36-94V94M-12-104V104M12-104V104M36-94V94M60-70V70M-72-48H72M-80-24H80M-82 0H82M-80 24H80M-72 48H72" stroke="#fff" stroke-width="2" opacity=".75"/></g>
<g transform="translate(${round(width * 0.7)} ${round(height * 0.34)})scale(${(size * 1.15).toFixed(2)})rotate(${random.integer(20, 60)})"><ellipse cx="34" cy="52" rx="44" ry="20" fill="#000" opacity=".14"/><path d="M-17 0L-46-84Q0-104 46-84L17 0z" fill="#fff"/><path d="M-9 0L-24-91M0 0V-95M9 0L24-91M-35-50Q0-62 35-50M-27-26Q0-34 27-26" fill="none" stroke="#B9CFC7" stroke-width="3"/><path d="M-19-2H19V6A19 19 0 0 1-19 6z" fill="#FFC83D"/><path d="M-19-4h38v6h-38z" fill="#1FFD91"/></g>`;
}

const scenes: Record<Theme, (stage: Stage) => string> = {
  hiking: (stage) => drawTrail(stage, 'hiker'),
  trail: (stage) => drawTrail(stage, 'runner'),
  running: (stage) => drawRoad(stage, 'runner'),
  cycling: (stage) => drawRoad(stage, 'cyclist'),
  peak: drawPeaks,
  camping: drawCamp,
  paddle: drawPaddlers,
  badminton: drawCourt,
  climbing: drawCliff,
  citywalk: drawOldCity,
  stream: drawStream,
  tea: drawTeaHills,
};
