# A firm's own reason for goods on sale or return says their deposit alone: what is sold of them is invoiced by a copy of their note.
today 20/03/2026
begin in counter
choose Magazzino > Causali di magazzino
keys Ctrl+N
fill Codice: CV
fill Descrizione: Conto vendita
pick Movimento: Trasferimento tra depositi
pick Merce: Merce propria
fill Al deposito: 05
keys Ctrl+S
see Salvato CV
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: CV
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: FT
fill-cell 1 Quantità: 4
keys F9 Return Return Escape
see Fattura 1
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open TAZ
press Depositi
field Presso terzi: 6
