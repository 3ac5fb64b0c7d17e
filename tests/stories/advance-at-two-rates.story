# An advance was invoiced at 22 and 10 %: all of it comes off, once its number is typed.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
steps close
    choose Archivi > Chiudi tutte le finestre
steps invoice
    do close
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 100
    fill-cell 2 Articolo: ZUC
    fill-cell 2 Quantità: 1
    fill-cell 2 Prezzo: 50
steps order
    do close
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
do invoice
field Totale: 177,00
keys F9 Return Return Escape
do order
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
field Totale: 340,80
keys F9 Return Return Escape
not see Da scalare o rimborsare
# Its second place is another invoice's: the part at 10 % is told once all is delivered.
do invoice
keys F9 Return Return Escape
do order
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 3
fill Seconda fattura di acconto/Numero interno:
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
keys F9 Return Return Escape
see acconto 3, 55,00
# Two of them take both places at 22 %: the parts at 10 % come off by rows below zero.
do invoice
keys F9 Return Return Escape
do invoice
keys F9 Return Return Escape
do invoice
fill-cell 1 Quantità: 4
fill-cell 2 Quantità: 4
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 5
fill Seconda fattura di acconto/Numero interno: 6
press Righe
keys F9
see restano da scalare 100,00 con IVA 10
keys Return
fill-cell 3 Articolo: #
fill-cell 3 Quantità: -1
fill-cell 3 Prezzo: 60
fill-cell 3 IVA: 10
fill-cell 4 Articolo: #
fill-cell 4 Quantità: 1
fill-cell 4 Prezzo: -40
fill-cell 4 IVA: 10
field Totale: 354,00
keys F9 Return Return
see Fattura 7
not see Da scalare o rimborsare
# What it takes off is no part of what is sold again.
keys Escape Ctrl+D
field Totale: 708,00
fill Cliente: C00001
press Lascia così
field Totale: 708,00
fill Cliente: C00002
fill Tipo: NC
field Totale: 354,00
fill Tipo: FT
field Totale: 708,00
# Credited, the parts are free again, and its copy takes off all three.
fill Tipo: NC
keys F9 Return Return Escape Ctrl+D
fill Tipo: FT
field Totale: 354,00
