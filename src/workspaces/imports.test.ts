import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

const entries = readdirSync(__dirname, { withFileTypes: true });
const workspaces = entries.filter((entry) => entry.isDirectory()).map(({ name }) => name);

/** The other workspaces that this one imports from. Its tests may take from any. */
function importsOf(workspace: string) {
  const files = readdirSync(join(__dirname, workspace), { recursive: true, encoding: 'utf8' });
  const paths = files.flatMap((file) => {
    if (!/(?<!\.test)\.tsx?$/.test(file)) return [];
    const code = readFileSync(join(__dirname, workspace, file), 'utf8');
    const found = [...code.matchAll(/'(@\/workspaces|\.\.?)\/([^']+)'/g)];
    return found.map(([, from, path]) => (from[0] === '@' ? path : join(workspace, dirname(file), from, path)));
  });
  return workspaces.filter((other) => other !== workspace && paths.some((path) => path.startsWith(`${other}/`)));
}

test('workspaces import each other one way', () => {
  const left = new Map(workspaces.map((one) => [one, importsOf(one)]));
  // Whoever imports nothing that is left, or is imported by nobody left, stands in no circle.
  for (const _ of workspaces)
    for (const [one, others] of left)
      if (!others.some((other) => left.has(other)) || ![...left.values()].flat().includes(one)) left.delete(one);
  expect(Object.fromEntries(left)).toEqual({});
});
