# A rebate and goods that come back are rows below zero: they go with the first document, or load, of their order.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: -1
fill-cell 2 Prezzo: 90
keys F9 Return Escape
see Confermato
not see Evaso in parte
cell 2 Da evadere: -1
picture order-with-return
keys F6
press Evadi
fill Tipo: FT
field Totale: 1.065,40
cell 2 Quantità: -1
keys Ctrl+S
see Salvato
close
see Evaso
close

choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
fill-cell 1 Prezzo: 80
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: -4
fill-cell 2 Prezzo: 9
keys F9 Return Escape
close
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Da ordine n.: 1
cell 1 Quantità: 5
cell 2 Quantità: -4
keys Ctrl+S
see Salvato
fill Da ordine n.: 1
see L'ordine è già stato evaso per intero
keys Escape
press Abbandona
quit

# Alone it is given back by a credit note, with its lots and without the order's transport
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 15
to-cell 1 Quantità
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 30/06/2026
keys Ctrl+S
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: -5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 3
press Spese e acconti
fill Trasporto: 20
press Righe
keys F9 Return Escape
keys F6
press Evadi
to-cell 1 Quantità
field Impegnato: 0
press Lotti…
type a1
keys Return
keys Ctrl+S
fill Tipo: NC
cell 1 Quantità: 5
cell 1 Importo: 90,00
see La merce che l'ordine deve ancora consegnare non va nella nota di credito
keys Ctrl+S
see Questa merce dell'ordine non è ancora uscita
keys Ctrl+E
not see La merce che l'ordine deve ancora consegnare
field Totale: 109,80
keys Ctrl+S
see non risulta avere A1
press Salva così
see Salvato
close
cell 1 Da evadere:
cell 2 Da evadere: 3
press Situazione
printed CAF | Caffè in grani | -5,00
