/*
 * Runs sample exports through the whole chain of conversions and compares the rows that come out.
 * A case therefore also fails if a second conversion claims the same file, since that would add
 * another note or change the columns again.
 */
import { convertKnownFiles, getConversionNote } from './conversions';

describe('convertKnownFiles', () => {
  // Splits at every comma, quoted or not, so no cell of a sample may contain one.
  const rowsOf = (text: string) => text.split('\n').map((line) => line.split(','));

  // Each case holds the source's name, the file and the expected rows without the note. For Decked
  // Builder, two regular and one foil Opt become two rows, while Fog with zero copies gives none.
  it.each([
    [
      'Helvault',
      'extras,language,name,quantity,scryfall_id',
      'finish,language,name,quantity,scryfall_id',
    ],
    [
      'Helvault',
      'collector_number,price,extras,language,name,oracle_id,quantity,scryfall_id',
      'collector_number,price,finish,language,name,oracle_id,quantity,scryfall_id',
    ],
    [
      'Decked Builder',
      'Total Qty,Reg Qty,Foil Qty,Card,Set,a,b,c,d,Mvid,Notes\n3,2,1,Opt,Ixalan,,,,,77,old\n0,0,0,Fog,Alpha',
      'QUANTITY,NAME,SETNAME,FINISH,MULTIVERSE ID,NOTES\n2,Opt,Ixalan,nonfoil,77,old\n1,Opt,Ixalan,foil,77,old',
    ],
    [
      'Dragon Shield',
      'Folder Name,Quantity,Trade Quantity,Card Name,Set Code,Set Name,Card Number,Condition,Printing,Price Bought\n,1,0,Opt,XLN,,#65,,Foil,2\n,1,0,Fog,XLN,,9,,Normal,0.00',
      'Folder Name,Quantity,Trade Quantity,Card Name,Set Code,Set Name,Card Number,Condition,Finish,Purchase Price\n,1,0,Opt,XLN,,65,,Foil,2\n,1,0,Fog,XLN,,9,,Normal,',
    ],
    [
      'Dragon Shield',
      'Quantity,Name,CardNumber,Expansion Code,Expansion Name,PurchasePrice,Foil,Condition,x',
      'Quantity,Name,Collector Number,Set Code,Set Name,Purchase Price,Foil,Condition,x',
    ],
    [
      'EchoMTG',
      'Reg Qty,Foil Qty,Name,Set,Acquired,Set Code\n0,2,Opt,Ixalan,$1,XLN',
      'QUANTITY,NAME,SETCODE,SETNAME,FINISH,ACQUIRED DATE,ACQUIRED PRICE,LANGUAGE\n2,Opt,XLN,Ixalan,foil,,$1,',
    ],
    [
      'TCGplayer',
      'Quantity,Name,Simple Name,Set,Card Number,Set Code,Printing\n1,Opt (A),Opt,,,,Normal',
      'Quantity,tcgplayer name,name,Set,Card Number,Set Code,finish\n1,Opt (A),Opt,,,,nonfoil',
    ],
  ])('rewrites a file of %s', (source, file, expected) => {
    // The note is expected once, as a row of a single cell above the header.
    expect(convertKnownFiles(rowsOf(file))).toEqual([
      [getConversionNote(source)],
      ...rowsOf(expected),
    ]);
  });
});
