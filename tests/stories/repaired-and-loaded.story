# What comes back from a repair is typed as a purchase: the answer that it is ours makes the transfer of it, which only has to be saved.
today 20/03/2026
screen 1366 768
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: F00004
fill Causale: RIP
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill DdT n.: 77
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Nostra, che torna MAC, nel deposito 04
keys Return
picture repaired-and-loaded
see salva questo trasferimento
keys Ctrl+S
see Salvato
press Precedente
field Causale: RIP
field DdT n.: 77
field Dal deposito: 04
field Al deposito: 01
cell 1 Articolo: MAC
cell 1 Quantità: 1
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 6
press Depositi
field Non disponibile: 1
