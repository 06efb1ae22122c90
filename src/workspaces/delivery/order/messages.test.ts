import { waPhone } from '@/core/phone';
import { trackingLink } from './messages';

test.each([
  ['050 123-45-67', '994501234567'],
  ['50 123 45 67', '994501234567'],
  ['00994501234567', '994501234567'],
  ['+994 (50) 123 45 67', '994501234567'],
  ['+994 050 123 45 67', '994501234567'],
  ['555 12 34', '5551234'],
  ['+994 50 123 4', '994501234'],
])('the number %s becomes %s', (phone, digits) => expect(waPhone(phone)).toBe(digits));

test.each([
  ['https://erp.example/api', '/track/7', 'https://erp.example/track/7'],
  ['https://erp.example/api/', '/track/7', 'https://erp.example/track/7'],
  ['https://erp.example/', '/track/7', 'https://erp.example/track/7'],
  ['https://erp.example/api', '@evil.example', null],
  ['https://erp.example/api', null, null],
])('the tracking page of %s with %s', (base, path, link) => expect(trackingLink(base, path)).toBe(link));
