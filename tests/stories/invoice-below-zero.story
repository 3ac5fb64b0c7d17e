# An invoice in the customer's favour is usually meant as a credit note: who confirms it is asked first.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
keys F9
see di solito è una nota di credito
picture invoice-below-zero
keys Return
see Da confermare
keys F9
press Continua
see Sulla stampante
keys Return Return Escape
see Confermato
