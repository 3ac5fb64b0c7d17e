# An article is bought because a customer has ordered it: his invoice knows what it earns, though the order was typed before it cost anything.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: CIT
fill Descrizione: Citofono
fill Prezzo: 380
keys Ctrl+S
see Salvato CIT
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: CIT
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: CIT
fill-cell 1 Quantità: 1
fill-cell 1 Valore unitario: 210
keys Ctrl+S
see Salvato
do show: Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
fill Tipo: FT
to-cell 1 Quantità
keys F8
field Costo unitario: 210,00
field Margine %: 44,74
