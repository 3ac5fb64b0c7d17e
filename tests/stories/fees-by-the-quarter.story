# An order to be invoiced by the quarter: the batch takes all that is open, or what is due by a day. Its first invoice asks
# a public office for VAT, which the batch and the card say before it is confirmed.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Consegna: 31/03/2026
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 2 Consegna: 30/06/2026
press Evasione
fill Evadi con: FT
keys F9 Return
keys Escape
see Confermato
keys Escape
close

choose Ordini > Evasione degli ordini
press Evadi
press Avvia
printed Totale generale | 380,00
close
pick Genera documenti o movimenti: Sì
fill al: 31/03/2026
picture fees-due
press Evadi
press Avvia
see Documenti creati: 1
keys Return
printed Totale generale | 190,00
close
close

choose Vendite > Fatturazione differita e stampa in serie
pick Lavoro: Stampa in serie
fill Tipo da stampare: FT
press Stampa
see chiedono l'IVA a un ufficio pubblico
see Comune di Valfonda, numero interno
picture fees-of-office
press Annulla
close
choose Vendite > Documenti di vendita
open Comune di Valfonda
keys F9
see Un ufficio pubblico versa l'IVA allo Stato
keys Escape
press Modifica
press Cliente
fill Causale contabile: FVSP
keys F9
see Stampa · Fattura 1
keys Escape
quit
