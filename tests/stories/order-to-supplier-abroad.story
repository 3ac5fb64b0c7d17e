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
keys Escape Escape
choose Archivi > Chiudi tutte le finestre

# One in dollars is ordered again, and another supplier is typed by slip: the first one's dollars come back with him.
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
press Fornitore
fill Valuta: US
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 1 Prezzo: 100
keys F9 Return Escape
see Confermato
keys Ctrl+D
fill Fornitore: F00005
see Il documento passa da Dollaro USA a Euro
keys Return
cell 1 Prezzo: 80,00
fill Fornitore: F00004
see Il documento passa da Euro a Dollaro USA
keys Return
cell 1 Prezzo: 100,00
press Fornitore
field Cambio: 1,250000
