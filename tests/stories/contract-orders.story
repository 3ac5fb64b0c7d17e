# A bank's file says which printers its branches get. Each line becomes an order of the bank and one to the supplier.
today 19/03/2026
begin in counter
choose Magazzino > Articoli
open Macinacaffè
press Modifica
press Acquisto
fill Offerta del fornitore/Prezzo di acquisto: 85
press Vendita
fill Prezzo di vendita: 150
keys Ctrl+S
close
close
make file .local/share/norvo/EXCHANGE.CNF: contratto.stampanti.cliente = C00001;contratto.stampanti.fornitore = F00004;contratto.stampanti.tipo_ordine = OC;contratto.stampanti.tipo_acquisto = OF;contratto.stampanti.articolo.6200 = MAC
quit
start again COUNTER
make file branches.txt: C00002|2||1|20032026|25032026|Piano terra;C00099|1||||; C00003|1
file ~/branches.txt
choose Ordini > Stampanti della banca…
see contratto.stampanti.garanzia.6200
picture contract-orders-missing
keys Return
make file .local/share/norvo/EXCHANGE.CNF: contratto.stampanti.cliente = C00001;contratto.stampanti.fornitore = F00004;contratto.stampanti.tipo_ordine = OC;contratto.stampanti.tipo_acquisto = OF;contratto.stampanti.articolo.6200 = MAC;contratto.stampanti.garanzia.6200 = POSA;contratto.stampanti.articolo.2090 = TAZ;contratto.stampanti.garanzia.2090 = POSA
file ~/branches.txt
choose Ordini > Stampanti della banca…
picture contract-orders-job
press Avvia
printed Ordini clienti: 2. Ordini a fornitori: 2. Rifiutati: 1.
printed 1 | preparata la riga d'ordine tipo 6200 qta 2 dest: C00002
printed C00002: l'articolo TAZ non ha un prezzo, né in un accordo né tra le offerte della sua scheda.
printed C00099 non è in archivio.
picture of page contract-orders-journal
close
choose Ordini > Ordini clienti
rows 3
picture contract-orders-list
open 366,00
field Vostro ordine: Piano terra
cell 2 Articolo: MAC
cell 2 Prezzo: 150,00
picture contract-orders-card
press Modifica
fill-cell 2 Quantità: 3
press Salva
press Continua
see Salvato
close
close
choose Ordini > Ordini a fornitori
rows 2
open 207,40
press Consegna e fattura
picture contract-orders-purchase
quit
