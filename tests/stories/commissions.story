# An agent sells, and is paid: her commissions are generated, listed, settled and deleted.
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
close
close

choose Vendite > Stampe > Statistiche di vendita
pick Raggruppa per: Agente
pick E poi per: Articolo
picture sales-statistics-panel
press Stampa
press Avvia
printed MAC | Macinacaffè | 4,00 | 760,00 | 320,00
picture of page sales-statistics
close
close

choose Vendite > Elaborazioni > Genera le provvigioni
picture commission-generation
press Genera
press Avvia
see Provvigioni generate: 2.
keys Return
close

choose Vendite > Provvigioni
picture commissions
open MAC
field Importo netto: 760,00
press Modifica
fill Variabile %: 1
field Totale: 45,60
picture commission-card
press Salva
close
close

choose Vendite > Stampe > Elenco delle provvigioni
pick Tipo di stampa: Definitiva
pick Con la percentuale di ogni riga: Sì
picture commission-list-panel
press Stampa
press Avvia
see Vuoi liquidare le provvigioni stampate?
# It stands in the foot of the list, which can be read meanwhile.
see Pagina intera
press Liquida
see Le provvigioni sono liquidate fino al 12/03/2026.
keys Return
printed Totale A1 | 1.020,00 | 5,74 | 58,60
picture of page commission-list
close
close

choose Vendite > Agenti
open A1
field Venduto: 1.020,00
field Provvigioni totali: 58,60
picture agent-card
close
close

choose Vendite > Elaborazioni > Genera le provvigioni
field Data dal: 13/03/2026
see Le provvigioni sono liquidate fino al 12/03/2026.
type 12/03/2026
keys Return
see Le provvigioni di questa data sono già liquidate.
close

choose Vendite > Elaborazioni > Elimina le provvigioni liquidate
field Fino al: 12/03/2026
press Elimina
press Avvia
see Provvigioni eliminate: 2.
