# The firm tells when its branches exchange files, and by which server.
today 31/03/2026
begin in emilia
grey Magazzino > Elaborazioni > Invia le giacenze al partner
choose Manutenzione > Scambio di file
pick Scambio: Invio e ricezione
fill Server: 127.0.0.1:1
fill Cartella: sede1
field Cartella: sede1/
fill Utente: sede1
fill Parola chiave: segreta
fill Invio: 25:00
see Scrivi l'ora come 14:00.
fill Invio: 1x:00
see Scrivi l'ora come 14:00.
fill Invio: 8
field Invio: 08:00
pick Ordini clienti: Sì
fill Invio: 14:15
press Salva
see Un altro passo cade alla stessa ora; se l'ora manca, vale mezzanotte.
fill Invio: 8
picture file-exchange
press Prova…
picture file-exchange-trial
press Prova
see Il server non risponde
press OK
press Salva
see Le impostazioni sono state salvate.
picture file-exchange-saved
press Servizio del fornitore
picture file-exchange-supplier
press Listini
picture file-exchange-lists
written xqvl.cnf: 127.0.0.1:1
written xqvl.cnf: sede1/
written xqvl.cnf: 0800
press Servizio del fornitore
fill Cartella: ordini
field Cartella: ordini/
press Altra sede
pick Scambio: A intervalli regolari
field Ogni: 01:00
fill Ogni: 0:30
press Salva
written xqvl.cnf: 0030
close
choose Manutenzione > Scambio di file
field Ogni: 00:30
pick Scambio: Solo invio
field Invio: 14:00
keys Escape
press Abbandona
