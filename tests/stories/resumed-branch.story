# A branch's archive is damaged, and work goes on in an archive made of its copy; then its computer dies, and a new one takes
# over. Each time all comes back that it had written and got since the copy.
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
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys F9
open Altra merce
keys Return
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
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys F9 Return
keys Return
keys Escape
see Da fatturare
close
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
quit
damage SHOP
start again SHOP
see danneggiato
press OK
file BackUp SHOP/SHOP_2-a-mano.sqzz
keys Ctrl+O
press Crea e apri
see continua in questo archivio
see non confermare documenti
picture goes-on
press OK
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
rows 2
see Bar Aurora
see Hotel Gabbiano
close
quit

# whoever puts the new computer up closes the program before he has set the exchange up
at carla
begin in preset
file ~/../.local/share/norvo/BackUp SHOP/SHOP_2-a-mano.sqzz
choose Archivi > Apri archivio…
press Crea e apri
see Se il computer che lo faceva non c'è più
see non confermare documenti
picture new-computer
press OK
quit
start again SHOP-ripreso
choose Manutenzione > Scambio di file
fill the server Server
fill Cartella: sede1
fill Utente: norvo
fill Parola chiave: segreta
pick Documenti di vendita: Sì
press Salva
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
at carla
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
rows 2
see Bar Aurora
see Hotel Gabbiano
