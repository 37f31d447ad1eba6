import { repeat } from '../land.ts';
import { circle, glow, line, mixColors, place, shape } from '../svg.ts';

/** Where a pet lives: it stands in the middle, its feet at 408. Titles lie over the upper part. */
export const placeFrame = { width: 375, height: 500 };

const sky = (...colors: string[]) => shape('M0 0H375V500H0z', colors);
const ground = (path: string, ...colors: string[]) => shape(`M-10 ${path}V510H-10z`, colors);
const oval = (x: number, y: number, width: number, height: number, color: string, more = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="${color}" ${more}/>`;
const faint = (opacity: number, drawing: string) => `<g opacity="${opacity}">${drawing}</g>`;

const cloud = (x: number, y: number, size: number) =>
  place(
    x,
    y,
    size,
    shape('M-46 12c-14 0-14-20 2-20 2-18 28-22 36-6 10-8 28-2 26 12 18 0 18 14 4 14z', '#FFFFFF'),
  );

/** A tuft of grass, or of reed. */
const tuft = (x: number, y: number, size: number, color: string) =>
  place(
    x,
    y,
    size,
    shape('M-14 2Q-12-12-18-20-6-14-5-4-4-20 2-30 6-18 5-4 8-14 18-18 12-10 14 2z', color),
  );

const pebble = (x: number, y: number, size: number, color: string) =>
  place(
    x,
    y,
    size,
    shape('M-20 8Q-24-10-6-13 12-16 20-2 24 8 18 8z', [mixColors(color, '#FFFFFF', 0.3), color]),
  );

const trunk = (x: number, width: number, color: string) =>
  [
    shape(
      `M${x - width / 2} -10L${x - width / 2 - 4} 380Q${x - width / 2 - 10} 410 ${x - width} 424H${x + width}Q${x + width / 2 + 10} 410 ${x + width / 2 + 4} 380L${x + width / 2} -10z`,
      color,
    ),
    faint(0.25, line(`M${x - width / 5} 20V380M${x + width / 6} 60V400`, '#3A2418', 3)),
  ].join('');

const bamboo = (x: number, width: number, color: string) =>
  line(`M${x} -10V430`, color, width) +
  repeat(6, (index) =>
    line(
      `M${x - width / 2} ${30 + index * 74 + (x % 30)}h${width}`,
      mixColors(color, '#FFFFFF', 0.5),
      3,
    ),
  ) +
  repeat(3, (index) =>
    place(
      x,
      34 + index * 148 + (x % 40),
      1,
      shape(
        'M0 0Q20-16 44-10 24 4 0 0zM0 0Q18 8 30 26 8 20 0 0z',
        mixColors(color, '#2E7A3C', 0.4),
      ),
      {
        isMirrored: index % 2 === 0,
      },
    ),
  );

const lotusLeaf = (x: number, y: number, size: number, color = '#4DB98A') =>
  place(
    x,
    y,
    size,
    oval(0, 3, 60, 17, mixColors(color, '#12513F', 0.45)) +
      oval(0, 0, 60, 16, color) +
      line(
        'M0-2L-44-6M0-2L-30 9M0-2L8 13M0-2L42 6M0-2L30-11M0-2L-10-14',
        mixColors(color, '#FFFFFF', 0.4),
        2,
      ),
  );

const lotusFlower = (x: number, y: number, size: number) =>
  place(
    x,
    y,
    size,
    shape(
      'M0 0C-24 0-34-12-34-24-18-24-4-12 0 0zM0 0C24 0 34-12 34-24 18-24 4-12 0 0z',
      '#FF8FB0',
    ) +
      shape(
        'M0 2C-20-6-24-22-20-36-6-28 0-12 0 2zM0 2C20-6 24-22 20-36 6-28 0-12 0 2z',
        '#FFB3C8',
      ) +
      shape('M0 2C-12-10-12-30 0-42 12-30 12-10 0 2z', '#FFD9E4'),
  );

const bush = (x: number, y: number, size: number, colors: [string, string]) =>
  place(x, y, size, shape('M-40 14C-50-10-30-26-12-22 0-34 26-30 30-16 48-14 48 6 42 14z', colors));

const lamp = (x: number, y: number, size: number) =>
  place(
    x,
    y,
    size,
    [
      glow(0, -22, 46, '#FFE08A', 0.9),
      shape('M-12 6L-9-6H9L12 6zM-4-52L0-64 4-52zM-20-42Q0-58 20-42L14-38H-14z', '#46568C'),
      oval(0, -22, 17, 16, '#5C6DA6'),
      circle(0, -22, 7, '#FFE9A3'),
      circle(-13, -22, 3, '#FFE9A3'),
      circle(13, -22, 3, '#FFE9A3'),
      faint(0.35, line('M-10 16H10M-6 24H6M-3 32H3', '#FFE9A3', 3)),
    ].join(''),
  );

const places: Record<string, () => string> = {
  mossdeer: () =>
    [
      sky('#9FE3C8', '#D9F6CF', '#F6FBD8'),
      faint(
        0.5,
        repeat(9, (index) =>
          shape(
            `M${index * 46 - 6} 0h${12 + (index % 3) * 5}v400h-${12 + (index % 3) * 5}z`,
            '#6FC09B',
          ),
        ),
      ),
      faint(0.4, shape('M190-20L60 420H130L230-20zM250-20L230 420H300L300-20z', '#FFFFFF')),
      ground('330Q90 296 190 330T385 318', '#7CCB8E', '#4FA873'),
      trunk(34, 52, '#8A6246'),
      trunk(346, 62, '#7A553D'),
      bush(14, 372, 1, ['#5DBB74', '#3B9460']),
      bush(360, 366, 1.2, ['#5DBB74', '#3B9460']),
      shape('M4 90q22-14 58 4l-4 16Q30 96 8 112zM314 150q30-16 64 0v20q-34-18-62 0z', '#86CF6E'),
      ground('392Q180 352 385 388', '#63BE76', '#2F8557'),
      oval(188, 410, 118, 20, '#93DB85'),
      tuft(60, 424, 1, '#3B9460') + tuft(322, 430, 1.2, '#3B9460') + tuft(96, 448, 0.8, '#77CF7C'),
      place(
        290,
        402,
        1,
        `${shape('M-5 0L-4-16H4L5 0z', '#FFF3DF')}${shape('M-16-14Q0-36 16-14z', '#FF7D5E')}${circle(-5, -20, 2.5, '#fff')}${circle(5, -19, 2, '#fff')}`,
      ),
      place(
        312,
        408,
        0.7,
        `${shape('M-5 0L-4-16H4L5 0z', '#FFF3DF')}${shape('M-16-14Q0-36 16-14z', '#FF7D5E')}${circle(-4, -20, 2.5, '#fff')}`,
      ),
    ].join(''),
  kitefox: () =>
    [
      sky('#6FC3F3', '#BDE9FB', '#FFF6E0'),
      cloud(70, 190, 1.1) + cloud(310, 120, 0.8) + cloud(262, 232, 0.6),
      place(
        74,
        108,
        0.6,
        `${shape('M0-34L24 0 0 44-24 0z', '#FF7D5E')}${shape('M0-34L24 0H0z', '#FFC95C')}${line('M0 44Q20 70 0 90T6 130', '#FF7D5E', 3)}`,
        { turn: 20 },
      ),
      ground('312Q60 286 130 300T260 290 385 306', '#A9DDF0', '#7FC6E0'),
      ground('336Q70 318 150 332T300 322 385 336', '#A5DDC0', '#6DBE97'),
      // The slender pagoda above the lake
      place(
        318,
        322,
        1.1,
        `${repeat(6, (index) => shape(`M${-13 + index * 1.6} ${-index * 18}h${26 - index * 3.2}l-2-15h-${22 - index * 3.2}z`, '#D9896A') + shape(`M${-17 + index * 1.6} ${-index * 18 - 14}h${34 - index * 3.2}l-4-5h-${26 - index * 3.2}z`, '#8F4E45'))}${shape('M-3-112L0-150 3-112z', '#8F4E45')}`,
      ),
      ground('360Q40 330 96 352T230 352 385 342', '#E8A184', '#C9745F'),
      pebble(40, 372, 1.9, '#B8604F') + pebble(338, 378, 2.2, '#B8604F'),
      ground('394Q180 364 385 392', '#F6B99A', '#D98468'),
      oval(188, 410, 118, 19, '#FFD9BE'),
      tuft(70, 416, 0.9, '#7DBF62') + tuft(306, 418, 1, '#7DBF62') + tuft(330, 424, 0.7, '#9BD17A'),
    ].join(''),
  teapuff: () =>
    [
      sky('#A8E6DA', '#E3F7DC', '#FFF8D6'),
      glow(286, 150, 110, '#FFF3B0', 0.9) + circle(286, 150, 26, '#FFF8D6'),
      ground('290Q70 220 150 270T300 230 385 280', '#B9E5C0', '#93D0A0'),
      place(
        84,
        300,
        0.9,
        `${shape('M-34 0V-30H34V0z', '#FFFDF6')}${shape('M-42-28L-28-46H28L42-28z', '#56606B')}${shape('M-8 0V-18H6V0zM14-12h10v-10H14z', '#B9835A')}`,
      ),
      place(
        132,
        306,
        0.7,
        `${shape('M-34 0V-30H34V0z', '#FFFDF6')}${shape('M-42-28L-28-46H28L42-28z', '#56606B')}`,
      ),
      repeat(5, (row) => {
        const y = 312 + row * 22;
        const color = mixColors('#9ADB83', '#3F9A55', row / 5);
        return (
          ground(
            `${y}Q90 ${y - 26} 190 ${y - 4}T385 ${y - 18}`,
            mixColors(color, '#FFFFFF', 0.25),
            color,
          ) +
          faint(0.3, line(`M-10 ${y + 11}Q90 ${y - 15} 190 ${y + 7}T385 ${y - 7}`, '#226B3E', 4))
        );
      }),
      ground('396Q180 368 385 394', '#A6DE7F', '#57A857'),
      oval(188, 410, 118, 19, '#D3F2A0'),
      bush(30, 424, 0.9, ['#7FCB6B', '#3F9A55']) + bush(348, 420, 1, ['#7FCB6B', '#3F9A55']),
    ].join(''),
  persimmon: () =>
    [
      sky('#FF9E80', '#FFC998', '#FFF1C4'),
      glow(120, 262, 130, '#FFF3B0', 0.95) + circle(120, 262, 34, '#FFF6CF'),
      ground('300Q80 276 180 296T385 286', '#E8A07A', '#D98A66'),
      shape('M-10 312H385V420H-10z', ['#FFD49A', '#F2A777']),
      faint(
        0.7,
        line('M70 326H170M84 340H156M96 354H146M210 330H250M270 350H330M20 360H52', '#FFF3CF', 4),
      ),
      place(
        292,
        338,
        0.9,
        `${shape('M-44-8Q0 10 44-8L34 8H-34z', '#7A4636')}${shape('M-16-6Q0-30 16-6z', '#B9744F')}`,
      ),
      tuft(24, 350, 1.4, '#B8733F') + tuft(52, 356, 1, '#D08F4E') + tuft(356, 356, 1.3, '#B8733F'),
      // A bough with ripe fruit
      line(
        'M385 60C330 70 300 96 250 92M330 74C318 100 300 116 282 122M385 130C362 134 350 150 344 172',
        '#7A4636',
        9,
      ),
      [
        [250, 106],
        [284, 136],
        [306, 94],
        [344, 186],
        [362, 150],
      ]
        .map(
          ([x = 0, y = 0]) =>
            circle(x, y, 14, '#FF7F3A') +
            circle(x - 4, y - 4, 4, '#FFC08A') +
            shape(
              `M${x - 9} ${y - 11}Q${x} ${y - 20} ${x + 9} ${y - 11}Q${x} ${y - 5} ${x - 9} ${y - 11}z`,
              '#5F8F4A',
            ),
        )
        .join(''),
      ground('396Q180 366 385 394', '#F0B04F', '#B9722F'),
      oval(188, 410, 118, 19, '#FFD682'),
      shape(
        'M66 426q10-12 22-4-8 12-22 4zM300 424q12-10 22 0-12 10-22 0zM262 442q10-10 20-2-8 10-20 2z',
        '#E8603A',
      ),
    ].join(''),
  lotusotter: () =>
    [
      sky('#8FE3E6', '#CDF5EA', '#F3FCE3'),
      cloud(300, 190, 0.9),
      ground('282Q70 252 150 274T300 256 385 274', '#A6E0C6', '#7FCBAE'),
      // A pavilion on the far shore
      place(
        76,
        290,
        1,
        `${shape('M-30 0V-4H30V0zM-24-4V-28H-19V-4zM19-4V-28H24V-4zM-3-4V-28H3V-4z', '#B85B4A')}${shape('M-44-26Q-20-34 0-60 20-34 44-26z', '#4A6670')}${circle(0, -62, 4, '#FFD257')}`,
      ),
      shape('M-10 290H385V510H-10z', ['#8FE0D8', '#2F9C9A']),
      faint(0.6, line('M40 306H110M200 312H270M300 330H350M20 338H60', '#FFFFFF', 3)),
      lotusLeaf(320, 334, 0.8) + lotusLeaf(36, 352, 1) + lotusLeaf(252, 322, 0.45, '#6BCBA0'),
      line('M330 372V318M52 380V330', '#3B9A70', 5),
      lotusFlower(330, 322, 1) + lotusFlower(52, 334, 0.8),
      lotusLeaf(352, 386, 1.1, '#3FA97C') + lotusLeaf(8, 402, 1, '#3FA97C'),
      lotusLeaf(188, 412, 2.1, '#62CBA0'),
      lotusLeaf(60, 470, 1.2, '#2F9470') + lotusLeaf(330, 466, 1.3, '#2F9470'),
    ].join(''),
  boulder: () =>
    [
      sky('#A9C4F0', '#DDE9F8', '#FFF4E4'),
      ground('250Q50 160 110 220 170 120 240 210 300 150 385 230', '#C3D3EE', '#E3ECF6'),
      ground('300Q80 230 150 280T290 250 385 290', '#A3CFC0', '#CFE8DC'),
      faint(0.55, bamboo(92, 9, '#9CCF9A') + bamboo(284, 9, '#9CCF9A') + bamboo(128, 7, '#9CCF9A')),
      bamboo(20, 17, '#63B56B') +
        bamboo(56, 14, '#7CC67A') +
        bamboo(326, 14, '#7CC67A') +
        bamboo(362, 18, '#63B56B'),
      ground('384Q180 350 385 380', '#9FC58A', '#5C8F66'),
      pebble(40, 404, 2.2, '#8D93B8') +
        pebble(344, 402, 2.4, '#8D93B8') +
        pebble(306, 412, 1, '#A9AFCB'),
      shape('M70 404Q84 386 188 386T306 404Q314 430 296 438H80Q62 430 70 404z', [
        '#B3B9D6',
        '#7D84AD',
      ]),
      oval(188, 408, 112, 17, '#CFD5EA'),
      tuft(64, 436, 1, '#4C8A57') + tuft(318, 440, 1.1, '#4C8A57'),
    ].join(''),
  mudmole: () =>
    [
      sky('#FFD48A', '#FFEDB9', '#FFFBE6'),
      glow(270, 190, 130, '#FFFBE0', 1) + circle(270, 190, 30, '#FFFFFF'),
      ground('296Q90 262 190 286T385 276', '#D9D78A', '#B9C870'),
      // Huts of five thousand years ago
      place(
        76,
        306,
        1,
        `${shape('M-26 0V-22H26V0z', '#C98F5B')}${shape('M-42-16Q-14-38 0-66 14-38 42-16z', '#A8743F')}${shape('M-7 0V-18H7V0z', '#6E4630')}`,
      ),
      place(
        130,
        300,
        0.65,
        `${shape('M-26 0V-22H26V0z', '#C98F5B')}${shape('M-42-16Q-14-38 0-66 14-38 42-16z', '#A8743F')}`,
      ),
      repeat(4, (row) =>
        ground(
          `${314 + row * 20}Q100 ${298 + row * 20} 200 ${312 + row * 20}T385 ${304 + row * 20}`,
          row % 2 ? '#F2C94F' : '#A9CF62',
          row % 2 ? '#E3B23C' : '#8DBB50',
        ),
      ),
      tuft(30, 384, 1.2, '#D9A02F') +
        tuft(352, 380, 1.3, '#D9A02F') +
        tuft(320, 386, 0.9, '#E8B94A'),
      ground('396Q180 374 385 394', '#C4935F', '#7D5236'),
      oval(188, 409, 122, 18, '#DDB17D'),
      // What lies in the earth
      `<g fill="none" stroke="#8FE0C2" stroke-width="7">${circle(60, 446, 11, 'none')}${circle(322, 452, 9, 'none')}</g>`,
      shape('M250 440h24l-4 22h-16zM120 450q12-8 24 0t-12 10-12-10z', '#E8C79A'),
    ].join(''),
  moonheron: () =>
    [
      sky('#17234F', '#33468C', '#8A8FD0'),
      repeat(26, (index) =>
        circle((index * 83) % 375, (index * 47) % 250, index % 4 === 0 ? 1.8 : 1, '#fff'),
      ),
      glow(270, 176, 120, '#FFF3C4', 0.7) +
        circle(270, 176, 42, '#FFF6D2') +
        faint(0.3, circle(258, 166, 8, '#E8CF8A') + circle(282, 190, 6, '#E8CF8A')),
      ground('300Q70 262 150 290T300 270 385 292', '#3D4F95', '#2E3D7D'),
      shape('M-10 304H385V510H-10z', ['#5565B5', '#1B2A5E']),
      faint(
        0.75,
        line('M236 316H304M246 330H294M228 344H312M252 358H288M240 374H300', '#FFF0BF', 4),
      ),
      lamp(66, 352, 1) + lamp(322, 344, 0.85) + lamp(136, 324, 0.55),
      shape('M64 408Q100 384 188 386T312 408Q330 432 300 440H76Q46 432 64 408z', [
        '#6E7CC4',
        '#33427F',
      ]),
      oval(188, 408, 112, 16, '#93A2E0'),
      tuft(88, 414, 0.8, '#3FA58C') + tuft(298, 414, 0.9, '#3FA58C'),
      lotusLeaf(40, 456, 0.9, '#2F7F80') + lotusLeaf(340, 462, 1, '#2F7F80'),
    ].join(''),
};

export const drawPlace = (species: string): string => places[species]?.() ?? '';
