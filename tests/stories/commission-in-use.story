# A commission that somebody is changing isn't deleted with the settled ones, and is named.
today 31/03/2026
begin in represented
open the network
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00006
keys Return
type-rows 1: MAC | 3
type-rows 1: ZUC | 7
keys F9 Return Return Escape
close
close
choose Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
keys Return
close
choose Vendite > Stampe > Elenco delle provvigioni
pick Tipo di stampa: Definitiva
press Stampa
press Avvia
press Liquida
keys Return
close
close

at anna
start --client
press È la stessa
choose Vendite > Provvigioni
open MAC
press Modifica
fill Variabile %: 2

at server
choose Vendite > Elaborazioni > Elimina le provvigioni liquidate
press Elimina
press Avvia
see Provvigioni eliminate: 1. Rimaste perché qualcuno le sta modificando: 1.
see N. 1 del 31/03/2026, MAC
keys Return
close

at anna
keys Ctrl+S
see Salvato
keys Escape
close

# at one's own desk too
at server
choose Vendite > Provvigioni
open MAC
press Modifica
fill Variabile %: 3
choose Vendite > Elaborazioni > Elimina le provvigioni liquidate
press Elimina
press Avvia
see Provvigioni eliminate: 0. Rimaste perché qualcuno le sta modificando: 1.
keys Return
close
keys Ctrl+S
see Salvato
