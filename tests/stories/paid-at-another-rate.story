# Two invoices in dollars are paid in full. The bank credits less for one and more for the other: what differs goes to the exchange accounts, and nobody is reminded.
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    press Cliente
    fill Valuta: US
    keys Return
    press Righe
    keys F9 Return Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
steps cash in
    fill Causale: INC
    fill-cell 1 Conto dare: 14.01.001
    fill-cell 1 Conto avere: C00002
    fill-cell 1 Partita: #
    cell 1 Avere: 231,80
today 31/03/2026
begin in counter
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
do sell
do sell
choose Contabilità > Prima nota
keys Ctrl+N
do cash in: 261
fill-cell 1 Dare: 210
fill-cell 1 Avere: 210
fill-cell 2 Conto dare: 37.01.004
fill-cell 2 Conto avere: C00002
fill-cell 2 Partita: 261
cell 2 Avere: 21,80
keys Ctrl+S
see Salvato
do cash in: 262
fill-cell 1 Dare: 250
cell 1 Avere: 231,80
fill-cell 2 Conto avere: 42.01.002
fill-cell 2 Avere: 18,20
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
fill al: 31/12/2026
press Stampa
press Avvia
see Nessun dato
