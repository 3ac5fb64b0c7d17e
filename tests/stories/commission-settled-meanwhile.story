# Who changes a commission while the definitive list settles it is asked before it is saved.
today 12/03/2026
begin in represented
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00006
keys Return
type-rows 1: MAC | 4
type-rows 1: ZUC | 10
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
keys Return
close

choose Vendite > Provvigioni
open MAC
press Modifica
fill Variabile %: 1
choose Vendite > Stampe > Elenco delle provvigioni
pick Tipo di stampa: Definitiva
press Stampa
press Avvia
press Liquida
keys Return
close
close
keys Ctrl+S
see Nel frattempo questa provvigione è stata liquidata
keys Escape
field Variabile %: 1,00
fill Variabile %: 0
keys Ctrl+S
see Salvato
see Liquidata
# the card says so from now on
press Modifica
fill Variabile %: 1
keys Ctrl+S
see Salvato
