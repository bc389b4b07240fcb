import assert from 'node:assert/strict';
import { test } from 'node:test';
import { pictureSvg } from './picture-svg.ts';

test('a piece has the colour of its trace, and texts never become markup', () => {
  const svg = pictureSvg(
    {
      width: 100,
      height: 50,
      pieces: [
        { look: 'fibre', trace: 8, path: 'M0 0h9' },
        { look: 'value', text: '<b>"A" & B</b>', x: 5, y: 6, anchor: 'end' },
      ],
    },
    (token) => `(${token})`,
  );
  assert.equal(
    svg,
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 50">' +
      '<path d="M0 0h9" fill="none" stroke="(trace-1)" stroke-width="2"/>' +
      '<text fill="(text)" x="5" y="6" font-size="12" text-anchor="end">&lt;b&gt;&quot;A&quot; &amp; B&lt;/b&gt;</text></svg>',
  );
});
