import { fileNameOf } from './fileName';

test.each([
  ['Lakeside', 'Lakeside.xls'],
  ['../../etc/passwd', '_.._etc_passwd.xls'],
  ['..\\a:b\n', '_a_b_.xls'],
  ['..', '_.xls'],
  ['湖畔'.repeat(40), `${'湖畔'.repeat(30)}.xls`],
])('a document titled "%s" gets the file name "%s"', (title, name) => expect(fileNameOf(title, 'xls')).toBe(name));
