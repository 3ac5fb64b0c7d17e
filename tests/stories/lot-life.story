# A lot is made, loaded and unloaded by hand, followed on paper, and its verification mends a wrong correction.
today 31/03/2026
begin in stockroom
choose Magazzino > Lotti
keys Ctrl+N
fill Articolo: CAF
fill Lotto o matricola: A1
fill Produzione: 01/03/2026
fill Scadenza: 28/02/2026
keys Ctrl+S
see La scadenza viene prima della produzione
fill Scadenza: 30/09/2026
keys Ctrl+S
see Salvato: A1
keys Escape
close

choose Magazzino > Movimenti dei lotti
keys Ctrl+N
fill-cell 1 Lotto o matricola: A1
cell 1 Descrizione: Caffè in grani
fill-cell 1 Quantità: 12
keys Ctrl+S
see Salvato: Carico di lotti n. 1
pick Tipo: Scarico
fill Cliente/fornitore: C00001
fill DdT n.: 12/A
fill Data DdT: 30/03/2026
to-cell 1 Numero lotto
keys F4
type A1
keys Return Return
cell 1 Numero lotto: 1
keys Tab
cell 1 Lotto o matricola: A1
fill-cell 1 Quantità: 5
picture lot-movement
press Esporta
see E' stato creato il file 2_lotti.txt
keys Return
written 2_lotti.txt: 12/A
keys Ctrl+S
see Salvato: Scarico di lotti n. 2
keys Escape
close

choose Magazzino > Lotti
open A1
field Giacenza: 7
picture lot
press Scheda
printed DdT 12/A del 30/03/2026 | 5,00 | 7,00
printed Totale | 12,00 | 5,00 | 7,00
picture of page lot-history
close
keys Ctrl+Up
fill Scaricato: 14
field Giacenza: -2
keys Ctrl+S
see Salvato
close
close

choose Magazzino > Verifica dei lotti
pick Correggi le schede dei lotti che differiscono: Sì
press Verifica
press Avvia
printed A1 | 14,00 | 5,00 | -2,00 | 7,00
printed Lotti con differenze: 1. Corretti: 1.
picture of page lot-verification
close
close

choose Magazzino > Elenco dei lotti
pick Scrivi anche il file dei movimenti: Sì
picture lots-panel
press Stampa
press Avvia
see E' stato creato il file
keys Return
written lines lotti_31032026_*.txt: 3
printed CAF | A1 | 12,00 | 5,00 | 7,00
picture of page lots-list
close
close

choose Magazzino > Estrazione delle matricole
field Data dal: 01/03/2026
fill Cliente: C00001
fill Articolo: CAF
press Estrai
keys Return
written estrazione_matricole.txt: Matricola
close

choose Magazzino > Articoli
open CAF
press Stampe…
type l
printed Totale | 12,00 | 5,00 | 7,00
quit
