# What comes back from abroad is credited at the rate of the month's invoice. Whoever types it far from the server doesn't wait for the invoice of each delivery.
today 31/03/2026
steps deliver
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
pick Raggruppa DdT: No
fill Valuta: US
press Salva
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do deliver: MAC
do deliver: TAZ
do deliver: ZUC
do deliver: TAZ
do deliver: ZUC
do deliver: TAZ
do deliver: ZUC
do deliver: TAZ
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 8
keys Return Escape
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
round trips 8: fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
