# Notes of a movement that an invoice has made are only read: it couldn't be saved with them.
begin in counter
today 20/03/2026
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
open VEN
press Note
see sola lettura
grey OK
