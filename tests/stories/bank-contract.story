# A reseller's contract: the bank's order leaves as files, its invoice too; the server is down today. His head
# office gets the customers for its SAP system.
today 31/03/2026
begin in counter
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLGS: 272
press Salva

choose Manutenzione > Impostazioni dell'azienda
pick Proponi il codice di clienti e fornitori: No
press Salva
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: C*0001
fill Ragione sociale: Filiale di Parma
keys Ctrl+S
close
close

choose Vendite > Agenti
keys Ctrl+N
fill Codice: A1
fill Ragione sociale: Anna Bianchi
keys Ctrl+S
close
close

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
press Consegna e trasporto
fill Destinazione: C*0001
keys F9 Return Escape
see Confermato
close
close
choose Ordini > Elaborazioni > File dei contratti
see I file dei contratti non sono stati scritti.
see kpz.stampanti
picture bank-contract-missing
keys Return
make file .local/share/norvo/EXCHANGE.CNF: kpz.stampanti = MAC;kpz.cliente = Banca KPZ;muren.cliente = Muren;kpz.clienti = C00001;kpz.fatture = Tolvanek_KPZ_Fatture_;kpz.codice = KPZ;kpz.testata = Tolvanek;sap.mittente = EMILIA;sap.porta = SAPPRD;sap.nome = Emilia;sap.conto = 0012000001
choose Ordini > Elaborazioni > File dei contratti
see I file di ordini, matricole e destinatari sono nella cartella
picture bank-contract-files
keys Return
written ordini_stp.tab: Filiale di Parma
written destinatari_stp.tab: C*0001

make file .local/share/norvo/COUNTER/ftp_access.txt: 127.0.0.1:1;norvo;segreta
choose Ordini > Elaborazioni > Invia i file dei contratti
printed File arrivati al server: 0. Non arrivati: 11.
picture bank-contract-sent
picture of page bank-contract-journal
close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
fill Agente: A1
keys F9
open Altra merce
keys Return Return Escape
see Confermato
press Trasmetti
see Generato il file Tolvanek_KPZ_Fatture_1.txt (documento nr. 1).
see il numero dell'ordine della banca
picture bank-contract-invoice
keys Return
close
close

choose Manutenzione > Esporta…
pick Archivio: Clienti e fornitori
file ~/clienti.txt
press Esporta
press Avvia
see Schede esportate
keys Return
see COUNTER_Out/CLIENTI_Emilia20260331.TXT (clienti: 0).
picture bank-contract-sap
keys Return
quit
