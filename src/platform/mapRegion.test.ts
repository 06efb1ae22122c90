import { narrowing, regionAround } from './mapRegion';

const shop = { latitude: 40.44, longitude: 49.9 };
const depot = { latitude: 40.38, longitude: 49.88 };
const margins = { top: 80, right: 60, bottom: 220, left: 20 };

test.each([
  ['higher than wide', [shop, depot], { width: 360, height: 500 }, { top: 80, bottom: 280 }],
  ['wider than high', [shop, { ...depot, latitude: 40.4399 }], { width: 360, height: 500 }, { left: 20, right: 300 }],
  ['on a map that is smaller than its margins', [shop, depot], { width: 360, height: 200 }, { top: 40, bottom: 90 }],
])('points %s fill the room between the margins', (_, points, size, wanted) => {
  const region = regionAround(points, size, margins);
  const across = points.map((p) => (0.5 + (p.longitude - region.longitude) / region.longitudeDelta) * size.width);
  const down = points.map((p) => (0.5 - (p.latitude - region.latitude) / region.latitudeDelta) * size.height);
  const found = {
    top: Math.min(...down),
    bottom: Math.max(...down),
    left: Math.min(...across),
    right: Math.max(...across),
  };
  for (const [side, pixels] of Object.entries(wanted)) expect(found[side as keyof typeof found]).toBeCloseTo(pixels);
  const scale = size.height / region.latitudeDelta;
  expect(size.width / region.longitudeDelta / narrowing(region.latitude)).toBeCloseTo(scale, -3);
});

test('a single place is not shown closer than its street', () => {
  const region = regionAround([shop, shop], { width: 360, height: 500 }, margins);
  expect(region.latitudeDelta).toBeCloseTo(0.002);
});
