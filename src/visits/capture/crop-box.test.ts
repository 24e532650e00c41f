import { dragged } from './crop-box.component';

const box = { left: 0.25, top: 0.25, right: 0.75, bottom: 0.75 };

it.each<[string, Parameters<typeof dragged>, object]>([
  ['moves whole, up to the edge', [box, [], 0.5, -0.125], { left: 0.5, right: 1, top: 0.125, bottom: 0.625 }],
  ['grows by its corner, up to the edge', [box, ['left', 'top'], -0.5, -0.125], { ...box, left: 0, top: 0.125 }],
  ['never closes', [box, ['right', 'bottom'], -0.9, 0], { ...box, right: 0.3 }],
])('the crop box %s', (_, drag, expected) => {
  expect(dragged(...drag)).toEqual(expected);
});
