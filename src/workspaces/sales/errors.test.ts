import { renderHook } from '@testing-library/react-native';
import { ApiError } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { useApiErrorText } from './errors';

beforeAll(() => initI18n());

const refusal = (detail: ApiError['detail'], message = 'server text') => new ApiError(409, message, '', detail);
const items = [
  { name: 'Çörək', have: 0, need: '3.000' },
  { have: null, need: '2.5' },
];

test.each([
  [new TypeError('fetch failed'), 'Serverə qoşulmaq olmadı. İnterneti yoxlayın.'],
  [refusal({ code: 'empty_order' }), 'Sifarişdə heç nə qalmır — rədd edin.'],
  [refusal({ code: 'unheard_of' }, 'unheard_of'), 'unheard_of'],
  [refusal('Bağlıdır', 'Bağlıdır'), 'Bağlıdır'],
  [refusal([{ loc: ['body', 'phone'], msg: 'M' }], 'body.phone: M'), 'body.phone: M'],
  [refusal({ code: 'insufficient_stock' }), 'Stokda kifayət qədər mal yoxdur.'],
  [refusal({ code: 'insufficient_stock', items: [] }), 'Stokda kifayət qədər mal yoxdur.'],
  [
    refusal({ code: 'insufficient_stock', items }),
    'Stokda kifayət qədər mal yoxdur.\nÇörək: var 0, lazımdır 3\n?: var 0, lazımdır 2.5',
  ],
])('%s is told as %j', (failure, text) => {
  expect(renderHook(useApiErrorText).result.current(failure)).toBe(text);
});
