/*
 * Exposes hexToRgb to templates, including its null for a malformed color.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { hexToRgb } from './hex-to-rgb';

@Pipe({ name: 'hex2rgb' })
export class Hex2rgbPipe implements PipeTransform {
  readonly transform = hexToRgb;
}
