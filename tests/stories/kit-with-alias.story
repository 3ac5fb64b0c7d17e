# A kit holds an article under its old code; unloading the kit moves the stock of the article itself.
today 31/03/2026
begin in stockroom
choose Magazzino > Articoli
keys Ctrl+N Ctrl+3
fill Codice: TZ2
fill Articolo principale: TAZ
keys Ctrl+S
see Salvato TZ2
keys Ctrl+2
fill Codice: DUO
fill Descrizione: Tazzine e macinacaffè
fill-cell 1 Articolo: TZ2
fill-cell 1 Quantità: 6
cell 1 Importo: 135,00
fill-cell 2 Articolo: MAC
keys Ctrl+S
see Salvato DUO
keys Escape
close

choose Magazzino > Movimenti di magazzino
keys Ctrl+N Ctrl+2
fill Data: 12/03/2026
fill Causale: VEN
to-cell 1 Articolo
type DUO
keys Return
fill Quanti kit: 2
press Inserisci
cell 1 Articolo: TAZ
cell 1 Quantità: 12
cell 2 Quantità: 2
keys Ctrl+S
see Salvato: Scarico 1
keys Escape
close
choose Magazzino > Articoli
open TAZ
field Giacenza: -12
quit
