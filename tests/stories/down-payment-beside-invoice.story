# Who has paid a deposit for an order still owes his other invoice, until the ordered goods are invoiced.
today 31/03/2026
begin in counter
steps close
    choose Archivi > Chiudi tutte le finestre
steps reminders
    do close
    choose Contabilità > Scadenzari e partite
    pick Prospetto: Solleciti
    press Stampa
    press Avvia

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 1000
press Spese e acconti
fill Caparra: 1000
keys F9 Return Escape
do close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 13/03/2026
fill Causale: INC
fill-cell 1 Conto avere: C00002
fill-cell 1 Dare: 1000
keys Ctrl+S
see Salvato
keys Ctrl+2
fill Data: 14/03/2026
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: B7
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 600
fill-cell 1 Aliquota: 22
keys Ctrl+S
do reminders
printed 732,00
not printed In acconto
keys Escape
pick Prospetto: Estratto conto clienti
pick Estratti conto con il riepilogo delle scadenze: Sì
press Stampa
press Avvia
printed Saldo Totale | -268,00
printed 732,00 | 0,00 | 0,00 | 0,00
do close

choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 31/03/2026
fill Causale: INC
fill-cell 1 Conto avere: C00002
cell 1 Avere: 732,00
keys Escape
press Abbandona
do close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
keys F9 Return Return Escape
do reminders
printed In acconto | -1.000,00
printed Totale | 952,00
