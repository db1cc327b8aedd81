/** The rows show an id, a set code, a set name, each finish, a name with a comma and a bare name. */
export const CSV_SAMPLE_ROWS = `---------------------
1,"Ancestral Recall",lea,,,,,70e7ddf2-5604-41e7-bb9d-ddd03d3e9d0b
1,"Volcanic Island",leb,"Limited Edition Beta",,,,
4,"Hangarback Walker",ori,"Magic Origins",foil,,,
4,"Invasive Surgery",,,nonfoil,,,
4,"Arcane Signet",sld,,etched,,,
2,"Jace, the Mind Sculptor",WWK,,foil,,,
10,Island,,,,,,`;

export const CSV_GUIDE_SAMPLE = `QUANTITY,"NAME",SETCODE,"SETNAME",FINISH,PURCHASE PRICE,RARITY,ID
${CSV_SAMPLE_ROWS}`;

export const DEK_SAMPLE = `<Deck>
  <Cards CatID="44119" Quantity="1" Sideboard="false" Name="Alchemist's Refuge" />
  <Cards CatID="66838" Quantity="1" Sideboard="false" Name="Arch of Orazca" />
  <Cards CatID="71528" Quantity="4" Sideboard="false" Name="Azorius Guildgate" />
</Deck>`;
