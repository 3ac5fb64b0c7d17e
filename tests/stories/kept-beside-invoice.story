# A customer has paid a grinder, and tries two more. The note of one that he keeps is copied from the one that lent it, and nobody asks whether it is the paid one, which is still to be fetched.
today 20/03/2026
steps type
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
steps lend
    do type: DT
    fill Causale: VIS
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Confermato
    keys Ctrl+D
begin in counter
choose Magazzino > Articoli
do type: FT
keys F9 Return Return Escape
see Fattura 1
do lend: 2
fill Causale: VEN
see Esce la merce che il cliente ha già
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
do type: DT
keys Ctrl+S
row 1: In prova da lui MAC
row 2: Della fattura 1 MAC
