# A fiscal receipt has no item that a deposit could be for. Until it is taken off the customer's account, his next invoice offers it again.
today 31/03/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
steps post
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: #
begin in receipts
choose Vendite > Documenti di vendita
do post: INC
fill-cell 1 Conto avere: C00002
fill-cell 1 Dare: 100
fill-cell 1 Avere: 100
keys Ctrl+S
see Salvato
do sell: RF
press Spese e acconti
fill Caparra: 100
keys F9 Return Return Escape
see Gira la caparra con GIRO: cliente in dare, cassa dei corrispettivi in avere.

do post: GIRO
fill-cell 1 Conto dare: C00002
fill-cell 1 Conto avere: 14.02.002
fill-cell 1 Dare: 100
keys Ctrl+S
see Salvato
do sell: FT
keys F9 Return Return Escape
see Fattura 1
not see in acconto
