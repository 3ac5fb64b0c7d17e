# The articles' codes have zeros in front, which nobody types at the counter. Somebody's code is meant before a name that begins so.
today 01/10/2026
begin in emilia
make file articoli.csv: Codice,Descrizione,Unità di misura,IVA,Prezzo;00004,Birra Rossa,BT,22,"0,96";00005,4 Stagioni,BT,22,"0,98";7,Acqua,BT,22,"0,20";00007,Sidro,BT,22,"1,20"
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 4, Errori: 0
keys Return
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: 4
cell 1 Descrizione: Birra Rossa
fill-cell 2 Articolo: 7
cell 2 Descrizione: Acqua
fill-cell 3 Articolo: 007
cell 3 Descrizione: Sidro
