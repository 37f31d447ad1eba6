/** The sandbox that `npm run dev` starts draws these pictures. */
const service = `${location.origin}/pictures`;

export const pictures = {
  face: `${service}/face/lin.svg`,
  wide: `${service}/cover/lake.svg`,
  tall: `${service}/splash/hills.svg`,
};
