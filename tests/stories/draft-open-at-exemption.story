# His declaration of intent is entered while somebody is typing in the draft of his invoice: who confirms it is asked about its VAT.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
close
open Gabbiano
press Modifica
fill-cell 1 Quantità: 2
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.5
keys Ctrl+S
close
close
keys F9
see l'IVA proposta è cambiata
see Macinacaffè, da 22 a N3.5
keys Return Return
see confermi
keys Return
printed Totale | 380,00 €
