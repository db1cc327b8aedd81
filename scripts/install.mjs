// Runs before every command, on whatever Node the machine has: ours is among what it installs.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

const STAMP = 'node_modules/.installed-lock';
const lock = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');

if (!existsSync(STAMP) || readFileSync(STAMP, 'utf8') !== lock) {
  console.log('Installing packages …');
  // Our own Node is about to be replaced, so npm runs on the one that started it.
  const { npm_node_execpath: node, npm_execpath: npm } = process.env;
  const args = [npm, 'ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'];
  if (spawnSync(node, args, { stdio: 'inherit' }).status !== 0) {
    console.error('The packages could not be installed.');
    process.exit(1);
  }
  writeFileSync(STAMP, lock);
}
