# Machines go out on trial, and the deposit they are taken from is typed as the one they go to. They stayed in stock, and nobody knew that the customer has them.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Riferimenti
fill Al deposito: 01
keys Ctrl+S
see La merce parte dal deposito 01 e arriva nello stesso
keys Return
fill Al deposito: 05
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Movimenti di magazzino
keys Ctrl+N Ctrl+3
fill Causale: LAV
fill Al deposito: 01
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys Ctrl+S
see arriva nello stesso
keys Return
fill Al deposito: 04
keys Ctrl+S
see Salvato
