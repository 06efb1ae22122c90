// Runs one of the project's TypeScript programs, with the packages in place that it needs.
import { pathToFileURL } from 'node:url';
import { installPackages } from './tools.mjs';

await installPackages();
process.argv.splice(1, 1);
await import('tsx');
await import(pathToFileURL(process.argv[1]).href);
