# A bank's branch has moved: its old card is marked as deleted, the new one has its code. Supplies go to the new one.
today 19/03/2026
begin in counter
choose Magazzino > Articoli
open Tazzine
press Modifica
press Altri dati
fill Codice alternativo: TONER
press Salva
close
close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
press Salva
close
close
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
fill Codice alternativo: 000711
press Salva
close
open Gabbiano
close
press Elimina
press Segna
keys Ctrl+N
fill Ragione sociale: Filiale nuova
fill Codice alternativo: 000711
press Salva
close
close
make file .local/share/norvo/EXCHANGE.CNF: contratto.consumabili.cliente = C00001;contratto.consumabili.fornitore = F00004;contratto.consumabili.tipo_ordine = OC;contratto.consumabili.tipo_acquisto = OF;contratto.consumabili.prefisso = 00001000
quit
start again COUNTER
make file items.txt: 4500000001|00010|000711|00001000TONER|2
file ~/items.txt
choose Ordini > Consumabili della banca (testo)…
press Avvia
close
choose Ordini > Ordini clienti
keys End Return
press Consegna e trasporto
see Filiale nuova
quit
