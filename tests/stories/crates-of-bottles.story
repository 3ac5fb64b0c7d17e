# Water comes in from a spreadsheet, a crate of twelve bottles, and is sold by the crate. Whoever types such an article and
# leaves its crate with one bottle is asked.
today 12/01/2026
begin in preset
make file articoli.csv: Codice,Descrizione,Unità di misura,Seconda unità,Pezzi per confezione,IVA,Prezzo;ACF075,Acqua frizzante,BT,CS,12,22,"0,60"
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 1, Errori: 0, Warning: 0
keys Return
close
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: ACN075
fill Descrizione: Acqua naturale
fill Unità di misura: BT
fill Seconda unità: CS
fill Prezzo: 0,55
keys Ctrl+S
see vale quanto la prima
picture one-bottle
keys Return
focus Che contiene
fill Che contiene: 6
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Bar Sport
keys Ctrl+S Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: Bar Sport
fill-cell 1 Articolo: ACF075
fill-cell 1 U.m.: CS
fill-cell 1 Quantità: 10
cell 1 Importo: 72,00
fill-cell 2 Articolo: ACN075
fill-cell 2 U.m.: CS
fill-cell 2 Quantità: 10
cell 2 Importo: 33,00
