import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.mjs';
import { runTool } from './run.mjs';

/** Installs a Chromium for the browser tests, unless there is one. */
export async function installChromium() {
  if (findChromium() || existsSync(chromium.executablePath())) return { ok: true, output: '' };
  console.log('Installing Chromium …');
  // As root on Debian, the system's package also brings the libraries that a browser needs.
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    try {
      const options = { stdio: 'pipe', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
      execFileSync('apt-get', ['update'], options);
      execFileSync(
        'apt-get',
        ['install', '--yes', '--quiet=2', 'chromium-headless-shell'],
        options,
      );
      return { ok: true, output: '' };
    } catch (error) {
      console.log(`The system's package is not to be had (${error.message}).`);
    }
  }
  return runTool('playwright', ['install', 'chromium']);
}
