# Cups are counted in pieces and sold in boxes of twelve: the price, the open order and the stock follow their pieces.
today 31/03/2026
begin in stockroom
choose Magazzino > Articoli
open CAF
press Modifica
fill Seconda unità: KG
keys Tab
see La confezione si chiama come l'unità di misura
fill Seconda unità: SC
fill Unità di misura: SC
fill Seconda unità: CT
fill Unità di misura: KG
fill Seconda unità: SC
fill Che contiene: 5
keys Ctrl+S Escape
close
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 10
fill-cell 1 Valore unitario: 108
field Quantità fiscale: 120
fill-cell 2 Articolo: CAF
fill-cell 2 U.m.: SC
fill-cell 2 Quantità: 3
to-cell 2 Quantità
press Lotti…
type a1
keys Return
cell 1 Quantità: 15
fill-cell 1 Scadenza: 30/06/2026
picture lots-of-a-sack
keys Ctrl+S
cell 2 Lotti: *
field Quantità 4: 13
field Quantità fiscale: 135
keys Ctrl+S
see Salvato
keys Escape
close

choose Ordini > Ordini clienti
keys Ctrl+N
fill Data: 09/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: KG
see L'unità di misura non è dell'articolo
fill-cell 1 U.m.: CF
cell 1 Prezzo: 270,00
fill-cell 1 Quantità: 3
cell 1 Impegnato: 86
field Totale: 988,20
picture order-in-boxes
press Dettagli…
field Costo della riga: 324,00
field Costo di tutte: 324,00
keys Escape
keys F9 Return Escape
see Confermato
keys Escape
close

# A box is opened: the rest of the order stays in boxes.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Data: 10/03/2026
fill Cliente: C00002
fill Tipo: DT
fill Da ordine n.: 1
cell 1 Quantità: 3
fill-cell 1 U.m.: PZ
cell 1 Prezzo: 22,50
fill-cell 1 Quantità: 27
field Totale: 741,15
picture note-of-an-opened-box
keys Ctrl+S Escape
close

choose Ordini > Ordini clienti
open Hotel Gabbiano
see Evaso in parte
cell 1 Da evadere: 0,75
cell 1 Impegnato: 59
press Evasione
field Quantità evasa: 27
field Quantità residua: 9
picture order-in-boxes-evasion
keys Escape
close

choose Magazzino > Articoli
open TAZ
field Giacenza: 93
press Modifica
fill Seconda unità: SC
fill Unità di misura: NR
see non si può più cambiare
keys Escape
press Abbandona
close
quit
