import { InjectionToken } from '@angular/core';

export interface SoundPlayer {
  /** Plays the file at `url` once. Never fails: browsers may refuse to play without a touch. */
  play(url: string): Promise<void>;
}

export const SOUND_PLAYER = new InjectionToken<SoundPlayer>('SoundPlayer', {
  factory: () => {
    const audio = new Audio();
    // At the end of a round nobody touches the device. Safari then plays only an element that was
    // loaded during an earlier touch.
    addEventListener('click', () => audio.load(), { capture: true, once: true });
    return {
      play(url) {
        audio.src = url;
        return audio.play().catch(() => undefined);
      },
    };
  },
});
