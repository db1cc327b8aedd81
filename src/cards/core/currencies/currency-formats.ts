import { getOwn } from '#util';
import { TICKET_CURRENCY } from './currency-config';

export interface CurrencySymbol {
  grapheme: string;
  /** The layout of an amount: "1" stands for the number and "$" for the grapheme. */
  template: string;
  rtl: boolean;
}

export interface CurrencyFormat {
  name: string;
  fractionSize: number;
  symbol: CurrencySymbol | null;
  /** Tells the currency from others with the same plain symbol: "A$" beside "$". */
  uniqSymbol: CurrencySymbol | null;
}

export type CurrencyFormats = Readonly<Record<string, CurrencyFormat>>;

/** Where several currencies share a symbol, the earliest is the one detected. */
const CODES = `AED AFN ALL AMD ANG AOA ARS AUD AWG AZN BAM BBD BDT BGN BHD BIF BMD BND BOB BOV BRL
BSD BTN BWP BYN BYR BZD CAD CDF CHE CHF CHW CLF CLP CNY COP COU CRC CUC CUP CVE CZK DJF DKK DOP DZD
EEK EGP ERN ETB EUR FJD FKP GBP GEL GGP GHC GHS GIP GMD GNF GTQ GYD HKD HNL HRK HTG HUF IDR ILS IMP
INR IQD IRR ISK JEP JMD JOD JPY KES KGS KHR KMF KPW KRW KWD KYD KZT LAK LBP LKR LRD LSL LTL LVL LYD
MAD MDL MGA MKD MMK MNT MOP MRO MUR MVR MWK MXN MXV MYR MZN NAD NGN NIO NOK NPR NZD OMR PAB PEN PGK
PHP PKR PLN PYG QAR RON RSD RUB RUR RWF SAR SBD SCR SDG SEK SGD SHP SLL SOS SRD SSP STD SVC SYP SZL
THB TJS TMT TND TOP TRL TRY TTD TWD TZS UAH UGX USD USN UYI UYU UZS VEF VND VUV WST XAF XCD XDR XOF
XPF XSU XUA YER ZAR ZMW ZWD ZWL BTC ETH LTC TIX`;

/** `Intl` in English puts every symbol first; those who use these currencies put it last. */
const TRAILING = 'AMD BAM BYN CZK DKK GEL HRK HUF ISK KZT LTL LVL NOK RON RUB SEK UAH VND';

const DOLLAR: CurrencySymbol = { grapheme: '$', template: '$1', rtl: false };

/** `Intl` would load the locale's data for the first price, in the middle of a page's drawing. */
const formats = new Map<string, CurrencyFormat>([
  ['USD', { name: 'US Dollar', fractionSize: 2, symbol: DOLLAR, uniqSymbol: DOLLAR }],
]);
let table: CurrencyFormats | undefined;
let departures: Record<string, Partial<CurrencyFormat>> | undefined;

/** Worked out on first use, so that showing one currency never pays for all the others. */
export function getCurrencyFormat(code: string): CurrencyFormat | undefined {
  let format = formats.get(code);
  if (!format && /^[A-Z]{3}$/.test(code) && CODES.includes(code)) {
    format = { ...formatFromIntl(code), ...getOwn((departures ??= listDepartures()), code) };
    formats.set(code, format);
  }
  return format;
}

export function getCurrencyFormats(): CurrencyFormats {
  return (table ??= Object.fromEntries(
    CODES.split(/\s/).map((code) => [code, getCurrencyFormat(code) as CurrencyFormat]),
  ));
}

function formatFromIntl(code: string): CurrencyFormat {
  const formatter = (currencyDisplay: 'symbol' | 'narrowSymbol') =>
    new Intl.NumberFormat('en', { style: 'currency', currency: code, currencyDisplay });
  const symbolOf = (format: Intl.NumberFormat): CurrencySymbol | null => {
    const grapheme = format.formatToParts(1).find(({ type }) => type === 'currency')?.value;
    if (!grapheme || grapheme === code) return null;
    return { grapheme, template: TRAILING.includes(code) ? '1 $' : '$1', rtl: false };
  };
  const narrow = formatter('narrowSymbol');
  return {
    name: new Intl.DisplayNames('en', { type: 'currency' }).of(code) ?? code,
    fractionSize: narrow.resolvedOptions().maximumFractionDigits ?? 2,
    symbol: symbolOf(narrow),
    uniqSymbol: symbolOf(formatter('symbol')),
  };
}

/** The currency formats that `Intl` lacks, or that we write differently. */
function listDepartures(): Record<string, Partial<CurrencyFormat>> {
  const shared = (grapheme: string, template = '1 $', rtl = false) => ({
    symbol: { grapheme, template, rtl },
    uniqSymbol: null,
  });
  const unique = (...parts: Parameters<typeof shared>) => {
    const { symbol } = shared(...parts);
    return { symbol, uniqSymbol: symbol };
  };
  const arabic = (grapheme: string) => unique(grapheme, '1 $', true);
  const bare = { symbol: null, uniqSymbol: null };

  return {
    AED: { ...arabic('.د.إ'), uniqSymbol: null, name: 'UAE Dirham' },
    AFN: arabic('؋'),
    AOA: bare,
    BDT: bare,
    BHD: arabic('.د.ب'),
    CHF: bare,
    DZD: arabic('.د.ج'),
    GBP: { name: 'Pound Sterling' },
    GGP: { ...shared('£', '$1'), name: 'Guernsey Pound' },
    HUF: { fractionSize: 0 },
    IMP: { ...shared('£', '$1'), name: 'Manx Pound' },
    IQD: { ...arabic('.د.ع'), fractionSize: 3 },
    IRR: arabic('﷼'),
    JEP: { ...shared('£', '$1'), name: 'Jersey Pound' },
    JOD: arabic('.د.أ'),
    JPY: { name: 'Yen' },
    KWD: arabic('.د.ك'),
    LYD: arabic('.د.ل'),
    MAD: arabic('.د.م'),
    MXN: { uniqSymbol: null },
    OMR: arabic('.ر.ع'),
    PLN: { ...unique('zł'), name: 'Zloty' },
    PYG: { ...unique('Gs', '1$'), name: 'Guarani' },
    QAR: arabic('.ر.ق'),
    SAR: arabic('.ر.س'),
    TND: arabic('.د.ت'),
    YER: arabic('.ر.ي'),
    BTC: { ...unique('₿'), name: 'BTC', fractionSize: 4 },
    ETH: { ...unique('Ξ'), name: 'ETH', fractionSize: 4 },
    LTC: { ...unique('Ł'), name: 'LTC', fractionSize: 4 },
    TIX: { ...shared('tix', '1 $', true), name: TICKET_CURRENCY.name },
  };
}
