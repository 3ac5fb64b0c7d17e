# Work in words may be part of the customer's open order. Where it says so, Return agrees; else haste says no.
today 31/03/2026
steps new
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps in words
    fill-cell 1 Descrizione: #
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 300
    keys F9
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
keys F9 Return Escape
see Confermato
do new: FT
fill-cell 1 Articolo: #
do in words: Prima rata dei lavori
see Fattura una parte dell'ordine 1 del 31/03/2026?
keys Return Return Return Escape
see Confermato
not see L'acconto è segnato
choose Archivi > Chiudi tutte le finestre
do new: FT
fill-cell 1 Articolo: #
do in words: 1° SAL
see È l'acconto dell'ordine 1 del 31/03/2026?
keys Return Return Return Escape
see L'acconto è segnato nell'ordine 1
