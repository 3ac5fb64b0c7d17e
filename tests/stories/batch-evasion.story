# A batch evades an order as far as the stock goes; run again, it finds nothing.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 12
keys F9 Return Escape
see Confermato
keys Escape
close

choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
see La merce esce subito
pick Nei limiti della giacenza: Sì
picture batch-evasion
press Evadi
press Avvia
see Documenti creati: 1
keys Return
printed MAC | Macinacaffè | PZ | 10,00 | 6,00 | 6,00 | 4,00 | 1.900,00 | 1.140,00
picture of page batch-evasion-print
close
press Evadi
press Avvia
not see Documenti creati
keys Return
close

choose Vendite > Documenti di vendita
rows 1
close
choose Ordini > Ordini clienti
row 2: Evaso in parte
close
choose Ordini > Verifica degli ordini
press Verifica
press Avvia
printed Nessuna differenza.
not printed MAC
quit
