# A supplier's web service says what he has, and brings his catalogue.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
open Macinacaff
not see Disponibilità
close
choose Magazzino > Tabelle > Categorie merceologiche
keys Ctrl+N
fill Codice: 10
fill Descrizione: Cucina
keys Ctrl+S Escape
close
choose Manutenzione > Scambio di file
press Servizio del fornitore
fill Nostro codice cliente: 123456
fill Codice di accesso: segreto
pick Aggiornamenti: HTTP
fill the supplier Server HTTP/Server
fill Disponibilità: /disp/
press Listini
fill Fornitore: F00004
fill Nella categoria: 10
pick Crea i produttori che mancano: Sì
press Salva
close

# One article
supplier has articles/MAC: MAC|7|12
open Macinacaff
press Disponibilità
field Presso il partner: 7
field In arrivo: 12
field Saputo il: 31/03/2026
picture supplier-article
close
open Zucchero
press Disponibilità
see Il fornitore non conosce questo articolo.
picture supplier-unknown
keys Return
close
close

# A whole order, before it is sent
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 8
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
picture supplier-order
press Disponibilità
printed Bozza d'ordine del 31/03/2026 a Ingrosso Padano
printed MAC | 8,00 | 7,00 | 12,00 | NON DISPONIBILE
printed Senza risposta dal servizio: ZUC
picture of page supplier-order-stock
close
keys Escape
press Abbandona
close

# His catalogue, tried before it is taken
choose Magazzino > Elaborazioni > Aggiornamenti del fornitore
field Del giorno: 31/03/2026
picture supplier-updates
press Aggiorna
see Non ci sono aggiornamenti nella data indicata.
keys Return
supplier has records INDEX: III 1 QV9, 26 MOKA, 51 0007, 55 Acme, 105 CAF, 108 Caffetteria, 133 Caffettiera, 488 20.00, 584  
press Aggiorna
press Avvia
printed Importato | MOKA | Caffettiera
close
press Avvia
see Articoli nuovi: 1
keys Return
