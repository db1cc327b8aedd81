import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';

/** Installs packages of the system, which only root on Debian or its kin can. Throws elsewhere. */
export function installPackages(...names) {
  if (process.getuid?.() !== 0 || !existsSync('/etc/debian_version')) {
    throw new Error(`Please install ${names.join(', ')}.`);
  }
  const options = { stdio: 'pipe', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
  execFileSync('apt-get', ['update'], options);
  execFileSync('apt-get', ['install', '--yes', '--quiet=2', ...names], options);
}
