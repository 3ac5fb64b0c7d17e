# A branch sends its file, and the other one gets it; then they tell each other their stock.
today 31/03/2026
begin in shop
choose Manutenzione > Scambio di file
fill the server Server
fill Cartella: sede1
fill Utente: norvo
fill Parola chiave: sbagliata
press Prova…
press Prova
see Il server non accetta il nome utente o la parola chiave
press OK
press Altra sede
fill Parola chiave: segreta
press Salva
make file .local/share/norvo/SHOP/SHOP_Out/300_docfiscali.txt: un documento
press Prova…
press Prova
see La prova è riuscita
press OK
written lines *-300_docfiscali.txt: 1
close
at anna
begin in shop
choose Manutenzione > Scambio di file
fill the server Server
fill Cartella: sede2
fill Utente: norvo
press Altra sede
fill Parola chiave: segreta
pick Documenti di vendita: Sì
press Salva
press Prova…
pick Prova: Ricevi ora
press Prova
see La prova è riuscita
press OK
written 300_docfiscali.txt: un documento
close
choose Magazzino > Elaborazioni > Invia le giacenze al partner
see Le giacenze sono sul server
press OK
choose Magazzino > Elaborazioni > Ricevi le giacenze del partner
see Sul server non ci sono nuove giacenze
press OK
at server
choose Magazzino > Elaborazioni > Ricevi le giacenze del partner
see Articoli con la nuova giacenza
press OK
choose Magazzino > Elaborazioni > Ricevi le giacenze del partner
see Sul server non ci sono nuove giacenze
press OK

choose Manutenzione > Giornale delle operazioni
press OK
press Stampa
press Avvia
printed Invio di file: fine - non riuscito (-5001). Il server non accetta il nome utente o la parola chiave.
printed Ricezione delle giacenze del partner: fine
picture of page file-exchange-journal

choose Magazzino > Articoli
open TAZ
press Acquisto
picture partner-stock
