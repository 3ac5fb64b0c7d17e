# An invoice is deleted with its entry once its agent has a commission for it: he would be paid for a sale that never was.
today 20/03/2026
begin in represented
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
see Provvigioni generate: 1.
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
press Elimina
press Elimina
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
press Elimina
see Le sue provvigioni restano
press Elimina
rows 0
choose Archivi > Chiudi tutte le finestre
choose Vendite > Provvigioni
press Elimina
press Elimina
rows 0
