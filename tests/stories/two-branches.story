# What one branch confirms and changes is in the other one's archive, once; what couldn't be taken is imported by hand.
today 31/03/2026
begin in shop
choose Manutenzione > Impostazioni dell'azienda
press Archivio
pick Documenti di vendita: sì
field Esporta le schede: Sì
picture exchange-settings
press Salva
keys Escape
choose Manutenzione > Scambio di file
fill the server Server
fill Cartella: sede1
fill Utente: norvo
fill Parola chiave: segreta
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
press Prova…
pick Prova: Ricevi ora
press Prova
see Sotto «Riceve» non è scelto nulla
press OK
press Prova…
pick Prova: Importa ora
press Prova
see I file arrivati sono stati letti
press OK
pick Documenti di vendita: Sì
field Altri archivi: Sì
press Salva
close

at server
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
fill Telefono: 0541 99
press Salva
close
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return
keys Return
keys Escape
see Confermato
close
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
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
field Telefono: 0541 99
close
close
choose Vendite > Documenti di vendita
rows 1
open Hotel Gabbiano
see Confermato
picture arrived-document
