# What a customer has paid for an order is that order's: who invoices him other goods isn't told to take it off, before a part of the order is invoiced and after. In dollars he reads how many to take off.
today 31/03/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 2
steps collect
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: INC
    fill-cell 1 Conto avere: C00002
    fill-cell 1 Dare: #
    keys Ctrl+S
    see Salvato
begin in counter
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
press Spese e acconti
fill Caparra: 500
keys F9 Return Escape
do collect: 500
do sell
keys F9 Return
see confermi?
not see in acconto
press Non ora
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
open Hotel Gabbiano
keys F6
press Evadi
fill Tipo: FT
fill-cell 1 Quantità: 1
press Spese e acconti
field Caparra: 231,80
keys F9 Return
see confermi?
not see in acconto
keys Return Escape
do sell
keys F9 Return
see confermi?
not see in acconto
press Non ora

do collect: 100
do sell
press Cliente
fill Valuta: US
keys Return
keys F9 Return
see Ha già 125,00 in acconto: se è per questo documento, scrivilo prima in Caparra.
