# One of three machines comes back and is credited; four weeks later the customer is reminded of all three.
today 15/04/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Data: 10/03/2026
fill Cliente: C00002
fill Pagamento: BB30
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys F9 Return Return Escape
keys Ctrl+D
fill Tipo: NC
fill Data: 20/03/2026
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
printed Totale | 463,60
printed Il nostro IBAN per il bonifico: IT04 W098 7112 7000 0000 0004 521
close
fill Data dal: 01/04/2026
press Stampa
press Avvia
printed Totale | 463,60
