# What is below its minimum stock is proposed, ordered, confirmed and received.
today 31/03/2026
begin in reordering
choose Ordini > Proposta degli acquisti
pick Crea gli ordini dopo la stampa: Sì
field Tipo di ordine: OF
picture purchase-proposal
click Selezione
picture purchase-proposal-selection
click Periodi
picture purchase-proposal-periods
press Proponi
press Avvia
see Vuoi creare gli ordini ai fornitori
keys Return
see Ordini a fornitori creati: 1
keys Return
printed CAF | Caffè in grani | KG | 0,00 | 30,00 | 50,00 | 50,00
picture of page purchase-proposal-print
close
close

choose Ordini > Ordini a fornitori
row 1: Ingrosso 732,00 Da confermare
open Ingrosso
cell 1 Consegna: 07/04/2026
keys F9 Return Escape
see Confermato
keys Escape
close

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 31/03/2026
fill Da ordine n.: 1
cell 1 Quantità: 50
keys Ctrl+S
see Salvato
keys Escape
close
choose Ordini > Ordini a fornitori
row 1: Ingrosso 732,00 Evaso
quit
