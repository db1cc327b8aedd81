/*
 * Groups the quantity components into readonly tuples, so that a component can import a whole
 * group under a single name.
 */
import { ControlQuantityComponent } from './control-quantity-component';
import { QuantityExplanationComponent } from './quantity-explanation-component';
import { QuantityIndicatorComponent } from './quantity-indicator-component';

export const QuantityIndicatorModule = [
  QuantityIndicatorComponent,
  QuantityExplanationComponent,
] as const;

export const ControlQuantityModule = [ControlQuantityComponent] as const;
