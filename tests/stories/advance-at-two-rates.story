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
