# Orders leave as the files that partners read: a supplier's in CSV, a retailer's in XML, the distributor's records.
today 31/03/2026
begin in counter
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLGS: 256
fill FLG2: 32772
press Salva
make file .local/share/norvo/EXCHANGE.CNF: brek.identificativo = ACME;brek.numero = 00042
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 90
keys F9 Return Escape
see Confermato
picture orders-to-partners-card
# What one file lacks stops the others too
press Trasmetti
see Ordine in XML: il file non è stato scritto. Aspettano anche gli altri file di questa scheda.
see telvane.schema
keys Return
make file .local/share/norvo/EXCHANGE.CNF: brek.identificativo = ACME;brek.numero = 00042;telvane.schema = urn:ordini;telvane.fornitore = V1;telvane.nome_fornitore = Noi;telvane.dettagliante = R1;telvane.nome_dettagliante = Loro;telvane.cliente = 4711
press Trasmetti
see E' stato generato il file BREK_0000001_
picture orders-to-partners-csv
keys Return
see telvane.xml
keys Return
written BREK_*.csv: PO1;1;4
close
close

choose Ordini > Ordini clienti
open Aurora
press Trasmetti
see attendere abbastanza per gli esiti!
see COUNTER_Out/Old
picture orders-to-distributor
keys Return
written *XSMTCTITLV.TLV: ITL695
close
close
choose Ordini > Ordini clienti in attesa al distributore
see Nessun ordine attende di partire
keys Return

# A list of whole orders brings each to the files that wait
choose Ordini > Stampe > Elenco degli ordini clienti
pick Stampa: Ogni ordine per intero
press Altri limiti
fill a 2: ^^
press Stampa
press Avvia
printed Tazzine
close
close
written XSMTCRITLV.TLV: TAZ
choose Ordini > Ordini clienti in attesa al distributore
see COUNTER_Out/Old
keys Return
choose Ordini > Ordini clienti in attesa al distributore
see Nessun ordine attende di partire
keys Return
choose Ordini > Bolle del distributore
see result = -2412
picture distributor-notes
keys Return
quit
