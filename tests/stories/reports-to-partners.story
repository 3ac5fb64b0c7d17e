# What the firm has and what it sells leaves as the files of a courier, a vendor, the distributor and a retail chain.
today 31/03/2026
begin in counter
make file .local/share/norvo/EXCHANGE.CNF: quelp.concessionario = 042;flash.identificativo = PAV000042;flash.nome = Emilia;flash.mail = info@emilia.it;tarvo.fornitore = F042;tarvo.clienti = C00001;statistiche.conto = 12345
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLG2: 524544
press Salva

# An invoice for the chain
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys F9 Return Return Escape
see Confermato
press Trasmetti
see Generato il file Fattura0000001.txt (fattura nr. 1).
picture reports-chain-invoice
keys Return
written Fattura*.txt: MAC
close
close

# The courier's file follows the list of the documents
choose Vendite > Stampe > Elenco dei documenti
pick Documenti: Tutti
pick Scrivi il file per il corriere: Sì
picture reports-courier-panel
press Stampa
press Avvia
see Generato il file VETTORE_31032026_
picture reports-courier
keys Return
written VETTORE*.CSV: Bar Aurora
close
close

# The vendor's and the reseller's are statistics
choose Vendite > Stampe > Sell-out per il produttore…
field Codice da: #
picture reports-vendor-panel
press Stampa
press Avvia
see Generato il file FlashPavlot.txt
keys Return
written FlashPavlot.txt: TRL
close
close
choose Magazzino > Stampe > Sell-out per il rivenditore…
press Stampa
press Avvia
see Generato il file 12345
keys Return
written 12345: TOTAL
close
close

choose Magazzino > Elaborazioni > Giacenze al distributore
see Generato il file GPX_042_20260331.TXT
picture reports-distributor
keys Return
choose Magazzino > Elaborazioni > Vendite al distributore
see Generato il file VPX_042_20260331.TXT
keys Return
written VPX*.TXT: MAC.
choose Magazzino > Elaborazioni > Articoli per la catena
see Generato il file Articoli0000001.txt (articoli: 0).
keys Return

# No other text leaves such a firm
choose Manutenzione > Esporta…
pick Archivio: Articoli
press Esporta
see Generato il file Articoli0000002.txt (articoli: 0).
keys Return
pick Archivio: Clienti e fornitori
press Esporta
see Schede esportate: 0
keys Return
close
quit
