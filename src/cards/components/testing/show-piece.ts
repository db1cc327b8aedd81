import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { CardLike } from '#cards/core';

/** Draws a component by itself. `set` changes its inputs and draws it again. */
export function showPiece<T>(type: Type<T>, inputs: Record<string, unknown> = {}) {
  const fixture = TestBed.createComponent(type);
  const host: HTMLElement = fixture.nativeElement;
  const set = (changes: Record<string, unknown> = {}) => {
    for (const [name, value] of Object.entries(changes)) fixture.componentRef.setInput(name, value);
    fixture.detectChanges();
    TestBed.tick();
  };
  const all = (selector: string) => [...host.querySelectorAll<HTMLElement>(selector)];
  const texts = (selector: string) => all(selector).map((part) => part.textContent.trim());
  set(inputs);
  return { fixture, piece: fixture.componentInstance, host, set, all, texts };
}

/** A card whose pictures have its id in their addresses. */
export function picturedCard(id: string, picture = id): CardLike {
  const address = `https://pictures.test/${picture}.jpg`;
  return { id, name: id, card_faces: [{ image_uris: { large: address, art_crop: address } }] };
}
