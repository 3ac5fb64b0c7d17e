# A supplier abroad charges no Italian VAT: his order asks for what he will have.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: F00010
fill Ragione sociale: Antriebe Keller GmbH
pick Nazione: Germania
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 50
fill-cell 1 Prezzo: 132
field Totale: 8.052,00
fill Fornitore: keller
field Totale: 6.600,00
keys F9 Return
picture of page buy-print
not printed 8.052,00
not printed IVA 22%
printed 6.600,00
