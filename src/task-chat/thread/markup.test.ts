import { withMarkup } from './markup.directive';

it.each([
  ['Write to Anil <anil@orchid.in> before noon', 'Write to Anil <anil@orchid.in> before noon'],
  ['<b>Now</b><br/>a < b', 'Now\na < b'],
  ['<img src=x onerror=alert(1)><b onclick=x>', '<img src=x onerror=alert(1)><b onclick=x>'],
  ['<script>x</script>', '<script>x</script>'],
  ['R&amp;D <i>&lt;b&gt;</i>', 'R&amp;D &lt;b&gt;'],
])('shows %s as "%s"', (text, read) => {
  const element = document.createElement('p');
  element.innerHTML = withMarkup(text);
  element.querySelectorAll('br').forEach(line => line.replaceWith('\n'));
  expect(element.textContent).toBe(read);
  expect([...element.querySelectorAll('*')].filter(({ tagName }) => !['B', 'I'].includes(tagName))).toEqual([]);
});
