# A firm of San Marino doesn't pay Italian VAT. Who invoices it with 22 % is asked, and the draft that is put right is saved.
today 10/03/2026
begin in counter
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: C
fill Ragione sociale: Ricambi Titano
pick Nazione: San Marino
fill Partita IVA: SM12345
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: Ricambi Titano
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Una ditta di San Marino non paga
picture sale-to-san-marino
keys Escape
fill-cell 1 IVA: N3.3
keys Ctrl+S
see Salvat
