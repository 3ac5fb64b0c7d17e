# Yesterday's copy takes the place of a branch's archive: its last invoice was still on its way, and comes back from the other one.
today 31/03/2026
begin in shop
choose Manutenzione > Impostazioni dell'azienda
press Archivio
pick Documenti di vendita: sì
press Salva
keys Escape
choose Manutenzione > Scambio di file
fill the server Server
fill Cartella: sede1
fill Utente: norvo
fill Parola chiave: segreta
pick Documenti di vendita: Sì
press Salva
close
at anna
begin in shop
choose Manutenzione > Impostazioni dell'azienda
press Archivio
pick Documenti di vendita: sì
press Salva
keys Escape
choose Manutenzione > Scambio di file
fill the server Server
fill Cartella: sede2
fill Utente: norvo
fill Parola chiave: segreta
pick Documenti di vendita: Sì
press Salva
close
at server
choose Manutenzione > Copia di sicurezza
see Copia di sicurezza fatta
press OK
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 3
keys F9
open Altra merce
keys Return
keys Return
keys Escape
see Confermato
close
close
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp SHOP/SHOP_2-a-mano.sqzz | ~/.local/share/norvo/SHOP/SHOP.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see Clienti, articoli, listini, sconti, accordi quadro e tabelle
press Apri
choose Vendite > Documenti di vendita
rows 0
close
choose Manutenzione > Scambio di file
press Prova…
press Prova
see La prova è riuscita
press OK
close

at anna
choose Manutenzione > Scambio di file
press Prova…
pick Prova: Ricevi ora
press Prova
see La prova è riuscita
press OK
press Prova…
pick Prova: Importa ora
press Prova
see I file arrivati sono stati letti
press OK
close
choose Manutenzione > Scambio di file
press Prova…
press Prova
see La prova è riuscita
press OK
close

at server
choose Manutenzione > Scambio di file
press Prova…
pick Prova: Ricevi ora
press Prova
see La prova è riuscita
press OK
press Prova…
pick Prova: Importa ora
press Prova
see I file arrivati sono stati letti
press OK
close
choose Vendite > Documenti di vendita
rows 1
close
choose Contabilità > Prima nota
rows 1
see Bar Aurora
close
choose Vendite > Effetti
rows 2
