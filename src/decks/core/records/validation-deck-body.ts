/** An entry as the format assessment reads it. One that was not populated has no name or set. */
export interface ValidationCard {
  id: string;
  name?: string;
  setcode?: string;
  quantity: number;
}

export interface ValidationDeckBody {
  format?: string;
  main: ValidationCard[];
  sb: ValidationCard[];
  maybe: ValidationCard[];
  command: ValidationCard[];
  companion: ValidationCard[];
}
