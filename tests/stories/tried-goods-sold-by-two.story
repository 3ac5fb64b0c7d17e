# A customer has a machine on trial, and two colleagues invoice it. Who is second reads so, and has it back on his invoice.
today 31/03/2026
steps type
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: FT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in counter
open the network
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see DdT
do type
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
keys Ctrl+S
open In prova da lui
see Da un altro deposito: 1 MAC
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
do type
keys Ctrl+S
open In prova da lui
see Salvato
at server
keys Return
see un altro utente ha preso la stessa merce
keys Return
not see Salvato
cell 1 Articolo: MAC
cell 2 Articolo: TAZ
keys Ctrl+S
see Salvato
cell 1 Articolo: MAC
